export const files = import.meta.glob<Record<string, string>>('../../../../resources/texts/ja/*.json', {
  eager: true,
  import: 'default',
});
