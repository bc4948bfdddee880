import { useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import { space } from '#/components/theme';
import { Canceled } from '#/core/changes/Canceled';
import { useWrite } from '#/core/changes/useWrite';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getDeliveryPdfInfo } from '../reportCalls';
import { ChosenPicture } from './ChosenPicture';
import { pickLogo } from './pickLogo';
import { copyrightFault, copyrightForm, storeLogo, type TypedValues } from './reportForm';
import { partKey } from './reportParts';

const t = I18n.t;

type Props = { network: NetworkRecord; typedValues: TypedValues; onChange: (changes: TypedValues) => void };

/** Fields for the logo, which is stored at once, and for the copyright line. All reports of the account share them. */
export function LogoCard({ network, typedValues, onChange }: Props) {
  const [pickedUri, setPickedUri] = useState<string>();
  const query = useRead(partKey(network, 'pdf'), () => atCloud(network, getDeliveryPdfInfo));
  /** Lets the user pick a logo, and stores it. */
  const upload = useWrite(
    async () => {
      const picture = await pickLogo(network);
      if (!picture) throw new Canceled();
      const { uri, mime } = picture;
      // Shows the new logo while it is sent.
      setPickedUri(uri);
      try {
        await storeLogo(network, { path: uri, mime });
      } catch (error) {
        setPickedUri(undefined);
        trackEvent(eventRecords.evUploadImageError, (error as Error).message);
        throw error;
      }
    },
    partKey(network, 'pdf'),
  );
  return (
    <Card title={t('deliveryReport.logoAndCopyright')}>
      <Reading
        query={query}
        loading={<Skeleton kind="form" rows={2} bare />}
        failure={t('deliveryReport.getPartReportFail')}
      >
        {({ logo, rightsReserved }) => {
          const uri = pickedUri || logo;
          return (
            <>
              <View style={styles.row}>
                <ChosenPicture>
                  <View style={styles.frame}>
                    {uri ? (
                      <Image
                        source={{ uri }}
                        resizeMode="contain"
                        aria-label={t('deliveryReport.logo')}
                        style={styles.logo}
                      />
                    ) : (
                      <Picture
                        source={getImage('applogo')}
                        accessibilityLabel={t('deliveryReport.logo')}
                        style={styles.ownLogo}
                      />
                    )}
                  </View>
                </ChosenPicture>
                <Button style={styles.button} loading={upload.isBusy} onPress={() => upload.run()}>
                  {t('deliveryReport.uploadLogo')}
                </Button>
              </View>
              <Field
                label={t('deliveryReport.copyrightLine')}
                help={t('deliveryReport.forAllReports')}
                error={copyrightFault(typedValues)}
              >
                <Input
                  value={copyrightForm(rightsReserved, typedValues)}
                  placeholder={t('deliveryReport.copyright')}
                  onChangeText={(text) => onChange({ rightsReserved: text })}
                />
              </Field>
            </>
          );
        }}
      </Reading>
    </Card>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.l },
  frame: { width: 144, height: 64, alignItems: 'center', justifyContent: 'center' },
  button: { flex: 1 },
  logo: { width: 128, height: 48 },
  ownLogo: { width: 80 },
});
