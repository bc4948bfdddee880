/** How devices and the cloud write yes and no. Some devices leave out the quotes: compare with `${flag}`. */
export type Flag = 'true' | 'false';
