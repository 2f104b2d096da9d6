type Found = { matchString: string; matchIndex: number } | undefined;

/** What makes an input offer something: a text that was typed, and the options that can follow it. */
export interface Triggerable<Option = string> {
  id: string;
  /** A text, a pattern, or a function of the text before the caret. */
  trigger: string | RegExp | ((text: string) => Found);
  options: readonly Option[];
  getOptionLabel: (option: Option) => string;
  /** Follows a chosen option. */
  optionSuffix?: string;
}

interface TriggerMatch {
  id: string;
  trigger: string;
  triggerStartsAt: number;
  triggerEndsAt: number;
  /** Typed since the trigger. */
  matchPrefix: string;
  matchedOptionLabels: string[];
  optionSuffix: string | undefined;
}

export class TriggerMatcher {
  private readonly triggerables: readonly Triggerable[];

  constructor({ triggerables }: { triggerables: readonly Triggerable[] }) {
    this.triggerables = triggerables;
  }

  /** The trigger that was typed last comes first; of two that end together, the longer one. */
  match(text: string, all = false): TriggerMatch[] {
    const matches = this.triggerables
      .flatMap(triggerable => matchOf(triggerable, text) ?? [])
      .sort((a, b) => b.triggerEndsAt - a.triggerEndsAt || b.trigger.length - a.trigger.length);
    return all ? matches : matches.slice(0, 1);
  }
}

function matchOf(triggerable: Triggerable, text: string): TriggerMatch | undefined {
  const found = find(triggerable.trigger, text);
  if (!found || !Number.isFinite(found.matchIndex)) return undefined;
  const { matchString: trigger, matchIndex: triggerStartsAt } = found;
  const triggerEndsAt = triggerStartsAt + trigger.length;
  const matchPrefix = text.slice(triggerEndsAt);
  return {
    id: triggerable.id,
    trigger,
    triggerStartsAt,
    triggerEndsAt,
    matchPrefix,
    matchedOptionLabels: triggerable.options
      .map(triggerable.getOptionLabel)
      .filter(label => label.startsWith(matchPrefix)),
    optionSuffix: triggerable.optionSuffix,
  };
}

function find(trigger: Triggerable['trigger'], text: string): Found {
  if (typeof trigger === 'function') return trigger(text);
  if (typeof trigger === 'string') {
    for (let at = text.indexOf(trigger); at >= 0; at = text.indexOf(trigger, at + 1)) {
      if (/^\w*$/.test(text.slice(at + trigger.length))) return { matchString: trigger, matchIndex: at };
    }
    return undefined;
  }
  const match = new RegExp(trigger.source, trigger.flags.replace(/[gy]/g, '')).exec(text);
  return match ? { matchString: match[0], matchIndex: match.index } : undefined;
}
