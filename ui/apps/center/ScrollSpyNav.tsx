/*
 * Renders the sections and a bar of their titles, and leaves it to useScrollSpy to find the active
 * section and to scroll to a chosen one. Sections are known by their index throughout, so buttons,
 * menu entries and section elements must keep the same order.
 */
import { type MouseEvent, type ReactNode, type RefObject, useEffect, useRef, useState } from 'react';
import { MoreActionsIcon } from '../../icons';
import { openMenu } from '../../services/menu';
import { useOwnText } from '../texts';
import { useScrollSpy } from './useScrollSpy';
import './ScrollSpyNav.css';

interface ScrollSpyNavProps {
  sections: readonly { key: string; title: string; content: ReactNode }[];
  /** The element that scrolls. The bar stays at its top. */
  container: RefObject<HTMLElement | null>;
}

/** Sections one below the other, and above them a bar with their titles that marks the one in view. */
export function ScrollSpyNav({ sections, container }: ScrollSpyNavProps) {
  const ownText = useOwnText();
  const bar = useRef<HTMLDivElement>(null);
  const strip = useRef<HTMLDivElement>(null);
  const list = useRef<HTMLDivElement>(null);
  const { active, goTo } = useScrollSpy(container, bar, list);
  const [isCut, setCut] = useState(false);

  useEffect(() => {
    // The index works because the strip has the title buttons as its sole children.
    const button = strip.current?.children[active] as HTMLElement | undefined;
    const { clientWidth = 0 } = strip.current ?? {};
    // Centres the active title. A button at 300 that is 80 wide, in a strip 200 wide, gives 300 +
    // (80 - 200) / 2 = 240. Near the ends the browser limits the value.
    if (button) strip.current?.scrollTo({ left: button.offsetLeft + (button.offsetWidth - clientWidth) / 2 });
  }, [active]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: other titles have other widths
  useEffect(() => {
    const element = strip.current;
    if (!element) return undefined;
    // The observer also reports once when it starts, which gives the first value. Later it hears
    // of changes to the strip's own box but not of its content, hence the new start when the
    // sections change.
    const observer = new ResizeObserver(() => setCut(element.scrollWidth > element.clientWidth));
    observer.observe(element);
    return () => observer.disconnect();
  }, [sections]);

  const listAll = ({ currentTarget }: MouseEvent) => {
    // The menu opens at the lower right corner of the button.
    const { right: x, bottom: y } = currentTarget.getBoundingClientRect();
    openMenu(
      { x, y },
      sections.map(({ title }, place) => ({ text: title, run: () => goTo(place) })),
    );
  };
  return (
    <>
      <div ref={bar} className="scroll-spy-bar">
        <div ref={strip} className="scroll-spy-strip">
          {sections.map(({ key, title }, place) => (
            <button key={key} type="button" aria-current={place === active} onClick={() => goTo(place)}>
              {title}
            </button>
          ))}
        </div>
        {isCut && (
          <button type="button" className="scroll-spy-more" title={ownText('allCategories')} onClick={listAll}>
            <MoreActionsIcon width={16} height={16} color="--Ic04" />
          </button>
        )}
      </div>
      <div ref={list}>
        {sections.map(({ key, content }) => (
          <section key={key}>{content}</section>
        ))}
      </div>
    </>
  );
}
