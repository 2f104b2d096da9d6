/*
 * Declares the records for file references, uploads and exports. Each schema const has a type of
 * the same name derived from it through `ValueOf`, so a field is changed in the const alone and
 * the type follows.
 */
import {
  answer,
  freeForm,
  listOf,
  model,
  moment,
  number,
  one,
  oneOf,
  required,
  text,
  type ValueOf,
  value,
} from './define.ts';

export type FileReference = ValueOf<typeof FileReference>;
export const FileReference = model({
  id: required(text),
  name: text,
  size: number,
  type: text,
});

export type FileUpload = ValueOf<typeof FileUpload>;
export const FileUpload = model({
  id: text,
  organization_id: text,
  last_updated_time: moment,
  last_updated_by_id: text,
  created_time: moment,
  created_by_id: text,
  name: text,
  extension: text,
  content_type: text,
  file_size: number,
  uri: text,
  journeys: value,
  crc32c_hex: text,
});

export type FileUploadQueryResult = ValueOf<typeof FileUploadQueryResult>;
export const FileUploadQueryResult = answer({
  fileUploads: listOf(FileUpload),
  cursor: text,
});

export type ExportRequest = ValueOf<typeof ExportRequest>;
export const ExportRequest = freeForm({
  id: text,
  workspace_id: text,
  test_run_id: text,
  status: text,
  created_time: moment,
  created_by_id: text,
  export_signed_url: text,
});

/**
 * Marking `export_request` as required covers the record only. None of the fields of
 * `ExportRequest` is marked required, so a reader still has to allow for a missing `status` or
 * `export_signed_url`.
 */
export type PdfExportMessage = ValueOf<typeof PdfExportMessage>;
export const PdfExportMessage = model({
  pdf_export_type: required(oneOf('test_run_output')),
  export_request: required(one(ExportRequest)),
});
