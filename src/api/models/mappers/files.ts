import { mappers } from '../define.ts';
import * as files from '../files.ts';

// biome-ignore format: one definition a line
export const {
  FileReferenceFromJSON, FileReferenceFromJSONTyped, FileReferenceToJSON, instanceOfFileReference,
  FileUploadFromJSON, FileUploadFromJSONTyped, FileUploadToJSON, instanceOfFileUpload,
  FileUploadQueryResultFromJSON, FileUploadQueryResultFromJSONTyped, FileUploadQueryResultToJSON, instanceOfFileUploadQueryResult,
  ExportRequestFromJSON, ExportRequestFromJSONTyped, ExportRequestToJSON, instanceOfExportRequest,
  PdfExportMessageFromJSON, PdfExportMessageFromJSONTyped, PdfExportMessageToJSON, instanceOfPdfExportMessage,
} = mappers(files);
