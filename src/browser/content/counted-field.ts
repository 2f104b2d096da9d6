import { isInput, isTextField, membersOf, parentElementOf } from '../../model/page/dom/index.ts';

/** A button for more and one for less, the field, and what holds them together. */
const mostLevels = 3;

/** The buttons of a number field go on counting for as long as they are held: no replay lets go in the same moment. */
export class CountedField {
  private constructor(
    readonly field: HTMLInputElement,
    private readonly before: string,
  ) {}

  static of(button: Element): CountedField | undefined {
    if (isTextField(button)) return undefined;
    let around = parentElementOf(button);
    for (let level = 0; around && level < mostLevels; level++, around = parentElementOf(around)) {
      const [field, another] = membersOf(around).querySelectorAll('input');
      if (another) return undefined;
      if (field)
        return isInput(field) && isTextField(field) ? new CountedField(field, field.value) : undefined;
    }
    return undefined;
  }

  /** Where it has counted. */
  get value(): string | undefined {
    const { value } = this.field;
    return value !== this.before && /\d/.test(value) ? value : undefined;
  }
}
