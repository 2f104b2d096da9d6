const symbolPattern = /\{\{@(.*)\}\}/;

/** A parsed variable reference. */
export class VornSymbol {
  name: string;
  tokens: string[];

  constructor(name: string) {
    this.name = name;
    this.tokens = name.split('.');
  }

  /** Greedy within a line: a text with two references gives one name that spans both. */
  static fromString(text: string): VornSymbol {
    const match = symbolPattern.exec(text);
    if (!match) throw new Error(`Invalid VornSymbol format: ${text}`);
    return new VornSymbol(match[1]!);
  }

  toString(): string {
    return formatSymbol(this);
  }
}

export function formatSymbol(symbol: { name: string } | string): string {
  return `{{@${typeof symbol === 'string' ? symbol : symbol.name}}}`;
}

export function isVornSymbolObject(value: unknown): value is VornSymbol {
  const symbol = value as Partial<VornSymbol> | null | undefined;
  return !!symbol?.name && symbol.tokens != null;
}
