import { LoadingBox } from '#/components/overlay/LoadingBox';
import { Surface } from '#/components/overlay/Surface';
import { bareDialog } from '#/components/theme';
import { type StopFlag, waitForDrawing } from '#/core/helpers/time';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';

/**
 * Shows a waiting sign until `work` has ended, and returns its result. The user can close the sign earlier with the
 * phone's back button, and if `mayStop` also with a button on the sign. That only sets `flag.stop`: `work` goes on
 * unless it checks that.
 */
export const waitFor = async <T,>(work: (flag: StopFlag) => Promise<T>, mayStop = true): Promise<T> => {
  const flag = { stop: false };
  const text = I18n.t('projectV2.requestData');
  const stop = () => {
    flag.stop = true;
    overlay.close();
  };
  const overlay = overlays.show({
    kind: 'element',
    onBack: () => {
      stop();
      return true;
    },
    render: () => (
      <Surface backdropOpacity={0.15} label={text} style={bareDialog}>
        <LoadingBox text={text} onStop={mayStop ? stop : undefined} />
      </Surface>
    ),
  });
  // The sign is drawn first: requests, and the code of the page that follows, hold up a slow phone.
  await waitForDrawing();
  try {
    return await work(flag);
  } finally {
    overlay.close();
  }
};
