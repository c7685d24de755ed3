let last = '';
const hear = ({ type }: Event) => {
  last = type;
};
for (const press of ['keydown', 'pointerdown']) addEventListener(press, hear, true);

/** Whether the user's last press was a key. Then the focus has to follow what happens; the mouse points by itself. */
export const isByKey = () => last === 'keydown';

/** Whether somebody is on the way through a row of tabs by keys. They keep the keyboard there, whatever the tabs show. */
export const isWalkingTabs = () => isByKey() && document.activeElement?.matches('[role=tab]') === true;
