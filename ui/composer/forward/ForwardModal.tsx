import { useState } from 'react';
import { DeleteIcon } from '../../icons';
import type { DialogProps } from '../../services/dialogs';
import { logger } from '../../services/logger';
import { Toast } from '../../services/toast';
import { useAppDispatch } from '../../store';
import { useText } from '../../texts';
import { DialogBox } from '../../widgets/DialogBox';
import { useWork } from '../../widgets/useWork';
import './ForwardModal.css';
import { findOrCreateChannel, forward, UnsentError } from './forwarding';
import { Preview } from './Preview';
import { TargetList } from './TargetList';
import type { Target } from './targets';
import { useForwardable } from './useForwardable';

const MOST = 9;

/**
 * Forwards messages to people and groups. Those for whom it has failed stay selected, so that the user can try again.
 */
export function ForwardModal({ input: { messages: given, isMerged }, close }: DialogProps<'forward'>) {
  const text = useText();
  const messages = useForwardable(given, close);
  const dispatch = useAppDispatch();
  const [chosen, setChosen] = useState<readonly Target[]>([]);
  /** The targets for which it has failed, by key, with the way to go on where something was under way already. */
  const [failed, setFailed] = useState(new Map<string, UnsentError['again'] | undefined>());

  const sendTo = async ({ key, channel }: Target, mergedAt?: number) => {
    const again = failed.get(key);
    if (again) return dispatch(again(messages));
    return dispatch(forward(messages, channel ?? (await dispatch(findOrCreateChannel({ id: key }))), mergedAt));
  };
  const [isSending, send] = useWork(async () => {
    const missed: typeof failed = new Map();
    const miss = (key: string, error: unknown) => {
      logger.error(`nothing was forwarded to ${key}`, error);
      missed.set(key, error instanceof UnsentError ? error.again : undefined);
    };
    const mergedAt = isMerged ? Date.now() : undefined; // so that everybody gets the same message
    await Promise.all(chosen.map(target => sendTo(target, mergedAt).catch(error => miss(target.key, error))));
    Toast.showTextWithKey(missed.size ? 'forwardFailed' : 'forwarded');
    if (!missed.size) return close(true);
    setChosen(chosen.filter(({ key }) => missed.has(key)));
    setFailed(missed);
  });
  const toggle = (target: Target) => {
    if (isSending) return;
    const others = chosen.filter(({ key }) => key !== target.key);
    if (others.length < chosen.length) return setChosen(others);
    if (chosen.length >= MOST) return Toast.showTextWithKey('tooManyForwardTargets');
    setChosen([...chosen, target]);
  };

  return (
    <DialogBox
      className="forward-modal"
      title={text('forward')}
      width={720}
      confirmTitle={text('sendButton')}
      isConfirmDisabled={!chosen.length}
      isWorking={isSending}
      isKept
      onConfirm={() => void send()}
      onClose={() => close()}
    >
      <TargetList chosen={chosen} onToggle={toggle} />
      <div className="forward-to">
        <h4 className="rows-title">
          {chosen.length > 1
            ? `${text('sendSeparatelyTo')} ${text('selectedChatCount', { chatCount: chosen.length, chatCountLimit: MOST })}`
            : text('sendTo')}
        </h4>
        <ul>
          {chosen.map(target => (
            <li key={target.key}>
              <span className="row-picture" aria-hidden>
                {target.picture}
              </span>
              <span className="target-name" title={target.name}>
                <bdi>{target.name}</bdi>
                {failed.has(target.key) ? (
                  <small className="target-failed">{text('forwardFailed')}</small>
                ) : (
                  target.detail && <small>{target.detail}</small>
                )}
              </span>
              <button type="button" aria-label={`${text('cancel')} ${target.name}`} onClick={() => toggle(target)}>
                <DeleteIcon width={16} height={16} color="--Ic10" />
              </button>
            </li>
          ))}
        </ul>
        {chosen.length > 0 && <Preview messages={messages} isMerged={isMerged} />}
      </div>
    </DialogBox>
  );
}
