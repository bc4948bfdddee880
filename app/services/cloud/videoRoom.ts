import { Urls } from '#/core/constants/Urls';
import { store } from '#/core/store/store';
import { type CloudRequest, cloudCall, failText } from '#/services/cloud/cloudCall';

const currentLogin = () => store.getState().app.nimboAuth;

/** Returns the call for signed-in users. If nobody is signed in, it sends nothing and returns undefined. */
const signedIn =
  <Args extends unknown[], Result>(call: (...args: Args) => Promise<Result>) =>
  async (...args: Args): Promise<Result | undefined> =>
    currentLogin() ? call(...args) : undefined;

/** Opens a room for a video call; `id` leads into it. */
export const createVideoRoom = signedIn(
  cloudCall((): CloudRequest<{ id: string }> => {
    const { userFlag, key, account } = currentLogin() ?? {};
    return {
      via: 'nimbo4',
      method: 'POST',
      route: Urls.nimbo4Path.createVideoUrl(userFlag, key, account),
      data: {},
      failure: { id: '' },
    };
  }),
);

/** `inviter`: the account that the invitation names. With the status "ACCEPT", the user's own account is sent, too. */
export const UpdateRemotepushVideo = signedIn(
  cloudCall((videoId: string, inviter: string, status: string) => {
    const { userFlag, key, account } = currentLogin() ?? {};
    const accountRelaty = status === 'ACCEPT' ? account : undefined;
    return {
      via: 'nimbo4',
      method: 'POST',
      route: Urls.nimbo4Path.UpdateRemotepushVideoUrl(videoId, userFlag, key, inviter),
      data: { status, accountRelaty },
      failure: failText('remotePush.notAccepted'),
    };
  }),
);

/** `status` "LIVING": a call is going on. */
export const remotepushVideo = signedIn(
  cloudCall((videoId: string, account?: string): CloudRequest<{ status: string }> => {
    const { userFlag, key } = currentLogin() ?? {};
    return {
      via: 'nimbo4',
      method: 'GET',
      route: Urls.nimbo4Path.remotepushVideoUrl(videoId, userFlag, key, account),
      failure: { status: '' },
    };
  }),
);
