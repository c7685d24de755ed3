let last = '';
const hear = ({ type }: Event) => {
  last = type;
};
for (const press of ['keydown', 'pointerdown']) addEventListener(press, hear, true);

/** Whether the user's last press was a key. Then the focus has to follow what happens; the mouse points by itself. */
export const isByKey = () => last === 'keydown';
