export const files = import.meta.glob<Record<string, string>>('../../../../resources/texts/en/*.json', {
  eager: true,
  import: 'default',
});
