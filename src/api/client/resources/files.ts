/*
 * Declares the endpoints for uploaded files, mobile app files and export requests. Every import
 * from the models is a type, so that import vanishes at run time and only the operation and
 * resource helpers are loaded. Each table entry fixes a method, path and inputs, and resource
 * expands the table into the exported client forms. Uploads describe themselves through named
 * parameters, while the mobile app and export entries send model bodies when creating.
 */
import type {
  ExportRequest,
  FileUpload,
  FileUploadQueryResult,
  MobileAppFile,
  MobileAppFileQueryOptions,
  MobileAppFileQueryResult,
  PdfExportMessage,
  RedirectResponse,
} from '../../models/index.ts';
import { body, del, get, ifMatch, maybeBody, need, page, patch, post } from '../operation.ts';
import { resource } from '../resource.ts';

/**
 * createFileUpload has no body: workspace, name, upload id and chunk count are wrapped in need,
 * and size, checksum, content type and extension are bare names. Download and signedUrl both
 * answer a RedirectResponse rather than file content. The patch adds field_mask after the If-Match
 * input, next to the full FileUpload body.
 */
export const { FileUploadApi, FileUploadApiFactory, FileUploadApiFetchParamCreator, FileUploadApiFp } =
  resource('FileUploadApi', {
    createFileUpload: post(
      '/fileUploads',
      need('workspace_id'),
      need('name'),
      need('upload_id'),
      need('chunk_count'),
      'file_size',
      'crc32c_hex',
      'content_type',
      'extension',
    ).answers<FileUpload>(),
    downloadFileUpload: get('/fileUploads/{id}/download').answers<RedirectResponse>(),
    getFileUpload: get('/fileUploads/{id}').answers<FileUpload>(),
    queryFileUploads: get(
      '/fileUploads',
      need('workspace_id'),
      'journey_id',
      ...page,
    ).answers<FileUploadQueryResult>(),
    recoverFileUpload: post('/recover/fileUpload/{id}').answers<FileUpload>(),
    removeFileUpload: del('/fileUploads/{id}').response(),
    signedFileUploadUrl: get('/fileUploads/{id}/signedUrl').answers<RedirectResponse>(),
    updateFileUpload: patch(
      '/fileUploads/{id}',
      body<FileUpload>('fileUpload'),
      ifMatch,
      'field_mask',
    ).answers<FileUpload>(),
  });

/**
 * The listing is a POST to /mobileAppFiles/query because its filter travels in a body. That body
 * uses maybeBody, so workspace_id and paging can stand without it. Only the read by id accepts a
 * branch.
 */
export const {
  MobileAppFileApi,
  MobileAppFileApiFactory,
  MobileAppFileApiFetchParamCreator,
  MobileAppFileApiFp,
} = resource('MobileAppFileApi', {
  createMobileAppFile: post('/mobileAppFiles', body<MobileAppFile>('mobileAppFile')).answers<MobileAppFile>(),
  getMobileAppFile: get('/mobileAppFiles/{id}', 'branch').answers<MobileAppFile>(),
  queryMobileAppFiles: post(
    '/mobileAppFiles/query',
    need('workspace_id'),
    maybeBody<MobileAppFileQueryOptions>('mobileAppFileQueryOptions'),
    ...page,
  ).answers<MobileAppFileQueryResult>(),
  removeMobileAppFile: del('/mobileAppFiles/{id}').response(),
  updateMobileAppFile: patch(
    '/mobileAppFiles/{id}',
    body<MobileAppFile>('mobileAppFile'),
    ifMatch,
  ).answers<MobileAppFile>(),
});

/**
 * The PDF export answers an ExportRequest, the same model that getExportRequest returns, not the
 * PDF itself.
 */
export const { ExportApi, ExportApiFactory, ExportApiFetchParamCreator, ExportApiFp } = resource(
  'ExportApi',
  {
    exportPdf: post('/exports/pdf', body<PdfExportMessage>('pdfExportMessage')).answers<ExportRequest>(),
  },
);

/**
 * Creation sends and answers the same ExportRequest model; the id in the read path selects one
 * request later.
 */
export const {
  ExportRequestApi,
  ExportRequestApiFactory,
  ExportRequestApiFetchParamCreator,
  ExportRequestApiFp,
} = resource('ExportRequestApi', {
  createExportRequest: post('/exportRequests', body<ExportRequest>('exportRequest')).answers<ExportRequest>(),
  getExportRequest: get('/exportRequests/{id}').answers<ExportRequest>(),
});
