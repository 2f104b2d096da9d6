/*
 * Draws every entry of the icon table through Icon with its name beneath; the empty label keeps
 * each sign decorative.
 */
import { Icon } from '../../icon.tsx';
import { icons } from '../../icons.ts';

export default function Icons() {
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', gap: 12 }}>
      {Object.keys(icons).map(name => (
        <span key={name} style={{ display: 'grid', justifyItems: 'center', width: 88, gap: 4, fontSize: 11 }}>
          <Icon name={name} ariaLabel="" />
          {name}
        </span>
      ))}
    </div>
  );
}
