import { type ComponentType, useEffect, useState } from 'react';

/**
 * A component whose code is loaded when it is first drawn. Until then `Meanwhile` is drawn with the same properties.
 * React's own `lazy` isn't used because it leaves the place as it is for 300 ms, however soon the code is there.
 */
export function later<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  Meanwhile: ComponentType<Props> = () => null,
) {
  let View: ComponentType<Props> | undefined;
  /** Once it has resolved, the component is drawn at once. */
  const preload = async () => void (View = await load());
  const Later = (props: Props) => {
    const [isThere, setThere] = useState(Boolean(View));
    useEffect(() => {
      if (isThere) return;
      preload().then(
        () => setThere(true),
        error =>
          setThere(() => {
            throw error; // thrown while drawing, so that the `ErrorBoundary` around it gets it
          }),
      );
    }, [isThere]);
    return View ? <View {...props} /> : <Meanwhile {...props} />;
  };
  return Object.assign(Later, { preload });
}
