import { pushService } from './pushClient';

// Nobody uses these today.

/** By this the push service knows the phone. */
export const getPushID = async () => pushService()?.getRegistrationID();

export const addTags = (tags: string[], sequence = 0) => pushService()?.addTags({ sequence, tags });

/** These tags and no others. */
export const setTotalTags = (tags: string[], sequence = 0) => pushService()?.setTags({ sequence, tags });

export const deleteAlias = (sequence = 0) => pushService()?.deleteAlias({ sequence });
