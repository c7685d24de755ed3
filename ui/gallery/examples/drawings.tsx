import { Emoji, emojiNameMap } from '../../emoji';
import * as icons from '../../icons';
import { useText } from '../../texts';
import { IconButton } from '../../widgets/IconButton';

const sheet = {
  display: 'grid',
  gridTemplateColumns: 'repeat(auto-fill, 200px)',
  gap: 12,
  width: 'calc(100vw - 64px)',
  margin: 0,
  padding: 0,
  listStyle: 'none',
};

/** The icons at the sizes that screens use, and enlarged. */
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

export const IconButtons = () => (
  <div className="row">
    {[false, true].map(isSmall =>
      [false, true].map(disabled => (
        <IconButton
          key={`${isSmall} ${disabled}`}
          Icon={icons.ZoomInIcon}
          title="Zoom in"
          isSmall={isSmall}
          disabled={disabled}
        />
      )),
    )}
  </div>
);

/** The emojis at the sizes of the picker, a message and the conversation list, with title and code. */
export function Emojis() {
  const text = useText();
  return (
    <ul style={sheet}>
      {[...emojiNameMap].map(([name, key]) => (
        <li key={key}>
          {([undefined, 'card', 'sm'] as const).map(size => (
            <Emoji key={size ?? 'picker'} code={`[${name}]`} size={size} />
          ))}{' '}
          {text(`emoji_${key}`)} <small>[{name}]</small>
        </li>
      ))}
    </ul>
  );
}
