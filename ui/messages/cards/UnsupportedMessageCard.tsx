/** Stands for a message of a type that this version doesn't know. */
export const UnsupportedMessageCard = () => <span>[A message that this version doesn't know]</span>;
