import type { ItemDto } from '#common/records/items/item';

/** What the item dialogs edit. The rest of their record may be out of date by the time they close. */
export const editedTexts = ({ id, name, label, description }: ItemDto) => ({ id, name, label, description });
