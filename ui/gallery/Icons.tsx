import * as icons from '../icons';

/** Every drawn icon at the sizes that screens use, and enlarged. */
export function Icons() {
  return (
    <ul style={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fill, 200px)', gap: 12, margin: 0, padding: 16 }}>
      {Object.entries(icons).map(([name, Icon]) => (
        <li key={name} style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
          {[12, 16, 20, 24, 72].map(size => (
            <Icon key={size} width={size} height={size} color="--Ic03" />
          ))}
          <small style={{ width: '100%', color: 'var(--text-quiet)' }}>{name}</small>
        </li>
      ))}
    </ul>
  );
}
