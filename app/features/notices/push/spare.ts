import { pushService } from './pushClient';

// Nobody uses these today.

/** Returns the id of the phone at the push service. */
export const getPushID = async () => pushService()?.getRegistrationID();

export const addTags = (tags: string[], sequence = 0) => pushService()?.addTags({ sequence, tags });

/** Replaces all tags. */
export const setTotalTags = (tags: string[], sequence = 0) => pushService()?.setTags({ sequence, tags });

export const deleteAlias = (sequence = 0) => pushService()?.deleteAlias({ sequence });
