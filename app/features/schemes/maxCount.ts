/** The most rooms, people in a room, sockets or devices that the user can enter for a quote. */
export const MAX_COUNT = 999;
