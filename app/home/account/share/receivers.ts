/** The cloud's labels for users with whom a home is shared. */
export const FAMILY = '家人';
export const INSTALLER = '网络师傅';
