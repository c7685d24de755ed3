import { HorizontalLayout, VerticalLayout } from '../../widgets/Layout';

const items = ['12px', '24px', '36px'].map(size => (
  <i key={size} style={{ width: 48, height: size, margin: 4, background: 'var(--selected)' }} />
));

export const HorizontalLayouts = () => (
  <HorizontalLayout style={{ background: 'var(--ground-list)' }}>{items}</HorizontalLayout>
);

export const VerticalLayouts = () => <VerticalLayout>{items}</VerticalLayout>;
