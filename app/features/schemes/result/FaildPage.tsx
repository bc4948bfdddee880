import { useHeader } from '#/components/header/useHeader';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { I18n } from '#/core/text/I18n';

/** Tells that the cloud hasn't answered a request for a quote. The answers are still there, one page back. */
export default function FaildPage() {
  useHeader({ title: I18n.t('common.noAccess3') });
  return (
    <Screen>
      <Empty
        picture={<Picture source={getImage('noResult')} style={{ width: 160 }} />}
        title={I18n.t('common.failedForNow')}
      />
    </Screen>
  );
}
