import { StandIn } from '../../widgets/StandIn';

/** Stands over the open conversation, at its right edge; closes itself. */
export const ChannelDetailView = ({ onClose }: { onClose(): void }) => (
  <div style={{ width: 320, background: 'var(--ground-float)', boxShadow: 'var(--shadow-float)' }}>
    <StandIn>
      The people and settings of the conversation
      <button type="button" onClick={onClose}>
        OK
      </button>
    </StandIn>
  </div>
);
