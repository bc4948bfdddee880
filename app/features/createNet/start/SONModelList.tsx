import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { cleaned, findModels, readModels } from './deviceModels';

/** The cloud's lists lack them, as they have another system. */
const kumaModels = ['KOV200-P', 'KOV400-P'];

const Models = ({ models }: { models: string[] }) => (
  <View style={styles.models}>
    {models.map((model) => (
      <Text key={model} style={[type.text, styles.model]}>
        {model}
      </Text>
    ))}
  </View>
);

function Section({ title, models }: { title: string; models: string[] }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <Card style={styles.section}>
      <Press aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.head}>
        <Text style={[type.name, styles.title]}>{title}</Text>
        <Iconfont name={isOpen ? 'shang' : 'xia'} color={Colors.text3} />
      </Press>
      {isOpen ? <Models models={models} /> : null}
    </Card>
  );
}

/** Lists the device models that are added by joining their Wi-Fi. The user can search for a model. */
export default function SONModelList() {
  const t = I18n.t;
  useHeader({ title: t('createNet3.modelList') });
  const query = useRead(['supportedModels'], readModels);
  const [text, setText] = useState('');
  const search = (typedText: string) => {
    setText(typedText);
    const searchText = cleaned(typedText);
    if (searchText.length > 1 && searchText.length < 8) {
      trackEvent(eventRecords.evSearchSupportModelTxt, { searchText });
    }
  };
  return (
    <Screen refreshing={query.isRefetching} onRefresh={() => void query.refetch()}>
      <SearchField value={text} onChangeText={search} centred />
      <Reading query={query} failure={t('createNet3.getDeviceFailed')}>
        {(models) => {
          const foundModels = findModels(models, text);
          return (
            <>
              {models.isWhole ? null : <Notice text={t('createNet3.getDeviceFailed')} />}
              {cleaned(text) ? (
                <Card title={t('createNet3.searchResult')}>
                  {foundModels.length ? (
                    <Models models={foundModels} />
                  ) : (
                    <Text style={type.note}>{t('createNet3.noModel')}</Text>
                  )}
                </Card>
              ) : null}
              <Section title={t('createNet3.vanloAP1')} models={models.AP} />
              <Section title={t('createNet3.vanloSw')} models={models.SWITCH} />
              <Section title={t('createNet3.vanloVu')} models={models.GATEWAY} />
              <Section title={t('createNet3.kumaVu')} models={kumaModels} />
            </>
          );
        }}
      </Reading>
    </Screen>
  );
}

const styles = StyleSheet.create({
  section: { paddingVertical: space.xs },
  head: { flexDirection: 'row', alignItems: 'center', minHeight: size.touch },
  title: { flex: 1 },
  models: { flexDirection: 'row', flexWrap: 'wrap' },
  model: { width: '50%', paddingVertical: 6 },
});
