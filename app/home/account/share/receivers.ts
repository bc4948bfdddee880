/** The label under which the cloud keeps whom a home was shared with. */
export const FAMILY = '家人';
export const INSTALLER = '网络师傅';
