import * as icons from '../../icons';
import { Emoji, emojiNameMap } from '../../shell/emoji';

const sheet = {
  display: 'grid',
  gridTemplateColumns: 'repeat(auto-fill, 200px)',
  gap: 12,
  width: '80vw',
  margin: 0,
  padding: 0,
  listStyle: 'none',
};

/** At the sizes that screens use, and enlarged. */
export const Icons = () => (
  <ul style={sheet}>
    {Object.entries(icons).map(([name, Icon]) => (
      <li key={name}>
        <div className="row" style={{ alignItems: 'center', gap: 8 }}>
          {[12, 16, 20, 24, 72].map(size => (
            <Icon key={size} width={size} height={size} color="--Ic03" />
          ))}
        </div>
        <small>{name}</small>
      </li>
    ))}
  </ul>
);

/** As the picker, a message and the conversation list show them. */
export const Emojis = () => (
  <ul style={sheet}>
    {[...emojiNameMap.keys()].map(name => (
      <li key={name}>
        <Emoji code={`[${name}]`} /> {name}
        <Emoji code={`[${name}]`} size="card" />
        <small>
          {name}
          <Emoji code={`[${name}]`} size="sm" />
        </small>
      </li>
    ))}
  </ul>
);
