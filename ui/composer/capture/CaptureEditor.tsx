/*
 * Turns pointer and key events of the whole window into a region, and into marks on the `Still`. A
 * press picks one `Drag` by the tool and by what lies under the pointer; the moves feed it, and
 * the release ends it or counts as a click. Frames are drawn on the picture at the release, texts
 * when their field loses the focus. The parent is told of each step and does the sending itself.
 */
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { useText } from '../../texts';
import {
  between,
  type Handle,
  handles,
  holds,
  isDrag,
  labelPlace,
  move,
  type Point,
  type Region,
  resize,
  textPlace,
  toolsPlace,
} from './regions';
import type { Still } from './Still';
import { useOwnText } from './texts';

type Tool = 'rect' | 'text';

interface CaptureEditorProps {
  still: Still;
  /** Whether it ignores the pointer, because the screenshot is being finished. */
  isOver: boolean;
  /**
   * Called at the end of each drag that chose, moved or resized the region, so it can come several
   * times.
   */
  onChosen(): void;
  /**
   * Called when the text field gets the focus, before anything is typed.
   */
  onWrite(): void;
  /**
   * `isSaved` is true for the save button, and false for the done button and the Enter key.
   */
  onFinish(region: Region, isSaved: boolean): void;
  onCancel(): void;
}

/** What a drag of the pointer does, until the button is released. */
interface Drag {
  to(point: Point): void;
  end(): void;
  /** The pointer hasn't moved. */
  click?(): void;
}

const placed = ({ x, y, w, h }: Region) => ({ left: x, top: y, width: w, height: h });
const pointOf = ({ clientX, clientY }: MouseEvent): Point => ({ x: clientX, y: clientY });

/** Lets the user choose a region, move and resize it, and draw on it. */
export function CaptureEditor({ still, isOver, onChosen, onWrite, onFinish, onCancel }: CaptureEditorProps) {
  const text = useText();
  const ownText = useOwnText();
  const [region, setRegion] = useState<Region>();
  const [tool, setTool] = useState<Tool>();
  /** The frame that is being drawn, or the area for a text. */
  const [mark, setMark] = useState<Region>();
  const [isWriting, setWriting] = useState(false);
  // Hides handles and tools during a drag. A pressed handle may vanish like this, because the drag
  // listens on the window and not on the handle.
  const [isDragging, setDragging] = useState(false);
  const screen = { width: innerWidth, height: innerHeight };

  // Starts a mark inside the chosen region. `drawn` is a variable beside the state, because `end`
  // belongs to the render of the press and would see an old `mark`.
  function markFrom(from: Point, chosen: Region): Drag {
    let drawn: Region | undefined;
    return {
      to(point) {
        // Points outside the region are passed over, so the mark keeps the last corner that was
        // inside.
        if (holds(chosen, point)) setMark((drawn = between(from, point)));
      },
      end() {
        // The mark stays, as the text field takes its place. Without an area there is nothing to
        // write in.
        if (tool === 'text') return setWriting(Boolean(drawn));
        if (drawn) still.drawFrame(drawn);
        setMark(undefined);
      },
      click() {
        if (tool !== 'text') return;
        setMark(textPlace(from, chosen));
        setWriting(true);
      },
    };
  }
  // The order matters: with a tool chosen, a press draws and never changes the region, and outside
  // the region it does nothing. Handles come before moving, since part of a handle may lie inside
  // the region. Any other press begins a new region.
  function dragFrom(from: Point, handle?: Handle): Drag | undefined {
    if (region && tool) return holds(region, from) ? markFrom(from, region) : undefined;
    // Each step starts from the region as it was at the press, with the whole way since then. With
    // x = 100 and a pointer 20 and then 30 further right, x becomes 120 and then 130, not 150.
    const change = (make: (to: Point) => Region): Drag => ({ to: point => setRegion(make(point)), end: onChosen });
    const way = (to: Point) => ({ x: to.x - from.x, y: to.y - from.y });
    if (region && handle) return change(to => resize(region, handle, way(to)));
    if (region && holds(region, from)) return change(to => move(region, way(to), screen));
    return change(to => between(from, to));
  }

  // An effect event, so that the listener added once at the start still sees the current region,
  // tool and flags.
  const press = useEffectEvent((event: PointerEvent) => {
    const target = event.target as HTMLElement;
    // Comes before the other checks, so the right button cancels even while a text is being
    // written.
    if (event.button === 2) return onCancel();
    // During writing the press keeps its default effect, so one beside the field can take the
    // focus away and thereby finish the text. Presses on the tools are left to their buttons.
    if (event.button || isOver || isWriting || target.closest('.capture-tools')) return;
    const from = pointOf(event);
    // Without `data-handle` the index is NaN, which gives no handle.
    const drag = dragFrom(from, handles[Number(target.dataset.handle)]);
    if (!drag) return;
    event.preventDefault();
    // The controller itself serves as the listeners' options, because it has a `signal`. One
    // `abort` removes them all.
    const listening = new AbortController();
    let hasMoved = false;
    const follow = (event: PointerEvent) => {
      // Once true, it stays true: a pointer that goes 11 pixels away and comes back is still
      // dragging, while one that never gets beyond 10 in either direction has clicked.
      hasMoved ||= isDrag(from, pointOf(event));
      if (!hasMoved) return;
      setDragging(true);
      drag.to(pointOf(event));
    };
    const release = () => {
      listening.abort();
      setDragging(false);
      if (hasMoved) drag.end();
      else drag.click?.();
    };
    addEventListener('pointermove', follow, listening);
    addEventListener('pointerup', release, listening);
  });
  const type = useEffectEvent((event: KeyboardEvent) => {
    // Enter may also confirm a word in an input method or break a line in the text field, and must
    // not finish the screenshot then.
    if (event.isComposing || isWriting || isOver) return;
    if (event.key === 'Enter' && region) onFinish(region, false);
  });
  useEffect(() => {
    const listening = new AbortController();
    addEventListener('pointerdown', event => press(event), listening);
    addEventListener('keydown', event => type(event), listening);
    return () => listening.abort();
  }, []);

  // Runs when the field loses the focus. Blank text leaves no mark, but the tool is put away in
  // either case, unlike the rectangle tool, which stays on after a frame.
  function write(words: string) {
    if (words.trim() && mark) still.drawText(words, mark);
    setMark(undefined);
    setWriting(false);
    setTool(undefined);
  }
  // Takes the drawn marks away as well, since they are part of the canvas and not of the state.
  function reset() {
    still.clear();
    setRegion(undefined);
  }
  const button = (label: string, sign: string, run: () => void, isOn?: boolean): ReactNode => (
    <button type="button" title={label} aria-label={label} aria-pressed={isOn} onClick={run}>
      <svg viewBox="0 0 18 18" aria-hidden="true">
        <path d={sign} />
      </svg>
    </button>
  );
  // A second click on the same tool puts it away, so that the region can be moved again.
  const choose = (wanted: Tool) => () => setTool(tool === wanted ? undefined : wanted);

  if (!region) return <div className="capture-shade" />;
  return (
    <>
      <div className="capture-region" style={placed(region)}>
        {!isDragging &&
          handles.map(({ x = 0.5, y = 0.5, cursor }, index) => (
            <i key={`${x} ${y}`} data-handle={index} style={{ left: `${x * 100}%`, top: `${y * 100}%`, cursor }} />
          ))}
      </div>
      <output style={labelPlace(region)}>{`${Math.round(region.w)} * ${Math.round(region.h)}`}</output>
      {mark && !isWriting && <div className={`mark-${tool}`} style={placed(mark)} />}
      {mark && isWriting && (
        <textarea
          className="mark-text"
          style={placed(mark)}
          aria-label={ownText('text')}
          ref={field => field?.focus()}
          onFocus={onWrite}
          onBlur={event => write(event.target.value)}
        />
      )}
      {!isDragging && !isOver && (
        <div className="capture-tools" role="toolbar" style={toolsPlace(region, screen)}>
          {button(ownText('rect'), 'M3 4h12v10H3z', choose('rect'), tool === 'rect')}
          {button(ownText('text'), 'M4 4h10M9 4v10', choose('text'), tool === 'text')}
          <span>|</span>
          {button(ownText('save'), 'M9 3v8M5.5 8 9 11.5 12.5 8M3.5 14.5h11', () => onFinish(region, true))}
          {button(ownText('reset'), 'M4 9a5 5 0 1 0 1.5-3.6M5.5 2.5v3h3', reset)}
          {button(text('cancel'), 'M4.5 4.5l9 9M13.5 4.5l-9 9', onCancel)}
          {button(ownText('done'), 'M3.5 9.5l3.7 3.7 7.3-7.7', () => onFinish(region, false))}
        </div>
      )}
    </>
  );
}
