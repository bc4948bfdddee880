import { useHeader } from '#/components/header/useHeader';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { templateOf } from './Poster';
import { type Design, PosterForm } from './PosterForm';
import { useMaterial } from './useMaterial';

/** Reads the design of a Wi-Fi's poster, and opens the form in which the user changes its layout, logo and slogan. */
export default function CustomizeQrCode({ route }: ScreenProps<'CustomizeQrCode'>) {
  const t = I18n.t;
  useHeader({ title: t('scanConnectWifi.customizeQrCodePage') });
  const { selectTmp, isEdit } = route.params;
  const query = useMaterial(route.params, 'qrCode', !!isEdit);
  return (
    <ReadingScreen query={query} failure={t('scanConnectWifi.getCustomizeQrFail')}>
      {({ material, picture }) => {
        // The cloud keeps the layout as `materialNote`, and the slogan as `materialTitle`.
        const stored: Design = {
          selectTmp: templateOf(selectTmp ?? material?.materialNote ?? 'simple'),
          slogan: material?.materialTitle ?? '',
          imageLogo: picture,
        };
        return <PosterForm route={route} stored={stored} />;
      }}
    </ReadingScreen>
  );
}
