const units = ['byte', 'kilobyte', 'megabyte', 'gigabyte'] as const;

/** As people read it: "142 byte" becomes "142 B", and 10,485,760 "10.5 MB". Nothing for an unknown size. */
export function formatFileSize(bytes: number | null | undefined, language: string): string {
  if (bytes === undefined || bytes === null) return '';
  const step = Math.min(units.length - 1, bytes ? Math.floor(Math.log10(bytes) / 3) : 0);
  if (step === 0) return `${new Intl.NumberFormat(language).format(bytes)} B`;
  return new Intl.NumberFormat(language, {
    style: 'unit',
    unit: units[step]!,
    maximumFractionDigits: 1,
  }).format(bytes / 1000 ** step);
}
