/*
 * Sample steps for the download form: a file with a size limit, and a PDF.
 */
import type { FormSamples } from '../forms/form-samples.ts';

export default {
  edited: {
    File: 'await_download().check_download({file_name: "invoices.csv", file_size_bytes_min: 100})',
    PDF: 'await_pdf({"uuid":"pdf-tab"}).check_download({file_name: "invoice.pdf"})',
  },
} satisfies FormSamples;
