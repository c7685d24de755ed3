import {
  ChatMessageIcon,
  DepartmentIcon,
  LandlineIcon,
  PersonalCardIcon,
  PhoneIcon,
  ServiceAccountsIcon,
} from '../icons';
import type { DialogProps } from '../services/dialogs';
import { type ContactServiceCategory, getServiceContacts } from '../services/session';
import { useLoading } from '../services/useLoaded';
import { useText } from '../texts';
import { Dialog } from '../widgets/Dialog';
import { ListFaces } from '../widgets/ListFaces';
import { useOwnText } from './texts';
import './dialogs.css';

/** The server's list has a fixed order: headings, each followed by its items. The numbers are positions in it. */
const groups = [
  { heading: 0, items: { 1: PersonalCardIcon, 2: DepartmentIcon, 3: ChatMessageIcon } },
  { heading: 4, items: { 5: PhoneIcon, 6: ServiceAccountsIcon } },
  { heading: 7, items: { 8: LandlineIcon } },
];
/** The position of the entry that consists of pictures. */
const PICTURES = 6;

const isShown = (category?: ContactServiceCategory | null): category is ContactServiceCategory =>
  category?.category_display === '1';

interface ItemProps {
  category: ContactServiceCategory;
  Icon: typeof PhoneIcon;
  hasPictures: boolean;
}

function Item({ category, Icon, hasPictures }: ItemProps) {
  const { category_name, category_value_str, category_value } = category;
  return (
    <div>
      <h4>
        <Icon width={18} height={18} color="--Ic05" isPointer={false} />
        {category_name}
      </h4>
      {category_value_str && <p>{category_value_str}</p>}
      {category_value.map(({ contact_name, contact_value }) =>
        hasPictures ? (
          <figure key={contact_value}>
            <figcaption>{contact_name}</figcaption>
            <img src={contact_value} alt={contact_name} referrerPolicy="no-referrer" />
          </figure>
        ) : (
          <p key={contact_value}>
            {contact_name} {contact_value}
          </p>
        ),
      )}
    </div>
  );
}

/** Shows whom people can ask about the program. */
export function ContactUsModal({ close }: DialogProps<'contactUs'>) {
  const text = useText();
  const ownText = useOwnText();
  const { loaded: contacts = [], state, retry } = useLoading(getServiceContacts, []);
  const shown = groups.filter(({ heading }) => isShown(contacts[heading]));
  return (
    <Dialog open title={text('contactUs')} footer={null} mask={{ closable: false }} onCancel={() => close()}>
      <div className="contact-us">
        <ListFaces
          state={state}
          isEmpty={!shown.length}
          emptyText={ownText('noContacts')}
          onRetry={retry}
          rows={4}
          hasPicture={false}
        >
          {shown.map(({ heading, items }) => (
            <section key={heading}>
              <h3 className="rows-title">{contacts[heading]?.category_name}</h3>
              {Object.entries(items).map(([place, Icon]) => {
                const category = contacts[Number(place)];
                return (
                  isShown(category) && (
                    <Item key={place} category={category} Icon={Icon} hasPictures={Number(place) === PICTURES} />
                  )
                );
              })}
            </section>
          ))}
        </ListFaces>
      </div>
    </Dialog>
  );
}
