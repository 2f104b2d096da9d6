/** Files that the user has given to the page. Their addresses lead to them as long as the document lives. */
class ChosenFiles {
  private readonly files = new Map<string, File>();

  keep(file: File): string {
    const url = URL.createObjectURL(file);
    this.files.set(url, file);
    return url;
  }
  get(url: string): File | undefined {
    return this.files.get(url);
  }
}

export const chosenFiles = new ChosenFiles();
