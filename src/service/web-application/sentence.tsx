const marked = /([“"「][^”"」]*[”"」]|\{\{.*?\}\})/;

/** The first words name the action; quoted things and variables stand out. */
export function Sentence({ text }: { text: string }) {
  const [, verb = '', rest = ''] = /^(\S+)(.*)$/s.exec(text) ?? [];
  return (
    <span>
      <b>{verb}</b>
      {rest.split(marked).map((part, at) => {
        if (at % 2 === 0) return part;
        const key = `${at}${part}`;
        return part.startsWith('{{') ? (
          <code key={key}>{part.slice(2, -2).replace('@', '')}</code>
        ) : (
          <em key={key}>{part}</em>
        );
      })}
    </span>
  );
}
