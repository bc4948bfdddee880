/** The film on remote access, by its number and kind among the cloud's. */
export const film = { mId: 273016, type: 'smartSceneVideo' };
