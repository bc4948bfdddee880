/** The cloud's film about remote access, by number and kind. */
export const film = { mId: 273016, type: 'smartSceneVideo' };
