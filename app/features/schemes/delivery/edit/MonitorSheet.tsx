import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Field } from '#/components/screen/Field';
import { FormScroll } from '#/components/screen/FormScroll';
import { LockContext } from '#/components/screen/fieldContext';
import { Input } from '#/components/screen/Input';
import { space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { CatalogueCamera, MonitorDeviceRow } from '../records';
import { searchMonitorDevList } from '../reportCalls';
import { isCount } from './entryForms';
import { FormFault } from './FormFault';
import { Suggestions } from './Suggestions';

const t = I18n.t;

export type SheetRow = MonitorDeviceRow & { isDelete?: boolean };

type Props = {
  /** Empty for a new row. */
  initState: Partial<MonitorDeviceRow>;
  isEdit: boolean;
  manuList?: string[];
  /** Says that the makers couldn't be read. */
  manuFault?: string;
  isBusy: boolean;
  fault?: string;
  /** The user has changed a field, so that `fault` no longer holds. */
  onEdit: () => void;
  /** `isSaved` false: the sheet was closed without changes. */
  onStateChange: (isSaved: boolean, item: SheetRow) => void;
};

const MAX_REMARK_LENGTH = 50;
const TYPING_PAUSE_MS = 300;

const empty = { manufacture: '', productClass: '', productType: '', count: '', remark: '' };

/** Returns the typed text once the user pauses. */
const useSettled = (text: string) => {
  const [settledText, setSettledText] = useState(text);
  useEffect(() => {
    const pause = setTimeout(() => setSettledText(text), TYPING_PAUSE_MS);
    return () => clearTimeout(pause);
  }, [text]);
  return settledText;
};

/**
 * Reads the cloud's cameras whose model contains the text. Until that is done, returns those for the last text, or
 * undefined if there are none yet. The user can enter others, too.
 */
const useCatalogue = (keyword: string): CatalogueCamera[] | undefined => {
  const { data } = useRead(['cameraCatalogue', keyword], () => searchMonitorDevList({ keyword }));
  const lastCameras = useRef<CatalogueCamera[]>(undefined);
  if (data) lastCameras.current = data.list ?? [];
  return lastCameras.current;
};

/** Returns the different models or types of some cameras. */
const valuesOf = (cameras: CatalogueCamera[] | undefined, name: 'model' | 'cctvType') =>
  cameras && [...new Set(cameras.flatMap((camera) => camera[name] || []))];

const remarkOf = ({ remark = '' }: CatalogueCamera) => remark.slice(0, MAX_REMARK_LENGTH);

/**
 * A sheet on which the user adds, changes or deletes one kind of camera. It suggests makers, models and types from the
 * cloud's catalogue. `onStateChange` gets whether he has confirmed, and the camera, with `isDelete` if he wants to
 * delete it.
 */
export function MonitorSheet({ initState, isEdit, manuList, manuFault, isBusy, fault, onEdit, onStateChange }: Props) {
  const [item, setItem] = useState<MonitorDeviceRow>({ ...empty, ...initState });
  /** The user has pressed "Confirm", so that errors are shown. */
  const [isChecked, setChecked] = useState(false);
  const change = (changes: Partial<MonitorDeviceRow>) => {
    setItem((current) => ({ ...current, ...changes }));
    onEdit();
  };
  const { manufacture, productClass, productType, count, remark } = item;
  const allCameras = useCatalogue('');
  const foundCameras = useCatalogue(useSettled(productClass.trim()))?.filter(
    ({ mfrs }) => !manufacture || mfrs === manufacture,
  );

  const chooseModel = (model: string) => {
    const camera = foundCameras?.find((foundCamera) => foundCamera.model === model);
    if (!camera) return;
    change({
      productClass: model,
      manufacture: camera.mfrs,
      productType: camera.cctvType ?? '',
      remark: remarkOf(camera),
    });
  };
  const missingFault = (text: string) => (isChecked && !text.trim() ? t('deliveryReport.required') : undefined);
  const isValid = manufacture.trim() && productClass.trim() && isCount(count);
  const confirm = () => {
    setChecked(true);
    if (!isValid) return;
    // A remark from the catalogue is stored with its id.
    const knownCamera = [...(foundCameras ?? []), ...(allCameras ?? [])].find(
      (camera) => camera.model === productClass && remark && remarkOf(camera) === remark,
    );
    onStateChange(true, { ...item, remarkId: knownCamera?.remarkId });
  };
  const title = t(isEdit ? 'deliveryReport.editCamera' : 'deliveryReport.addCamera');
  return (
    <ModalSheet
      isOpen
      position="bottom"
      backdropPressToClose={false}
      swipeToClose={false}
      onDismiss={() => onStateChange(false, item)}
      label={title}
    >
      {(close) => (
        <>
          <SheetHead title={title} onClose={close} />
          <FormScroll style={styles.list} contentContainerStyle={styles.fields}>
            <LockContext.Provider value={isBusy}>
              <Field label={t('deliveryReport.maker')} required error={missingFault(manufacture)} help={manuFault}>
                <Input value={manufacture} maxLength={32} onChangeText={(text) => change({ manufacture: text })} />
                <Suggestions
                  texts={manuList}
                  typedText={manufacture}
                  onChoose={(text) => change({ manufacture: text })}
                />
              </Field>
              <Field label={t('device.deviceClass')} required error={missingFault(productClass)}>
                <Input
                  value={productClass}
                  maxLength={32}
                  autoCorrect={false}
                  onChangeText={(text) => change({ productClass: text })}
                />
                <Suggestions texts={valuesOf(foundCameras, 'model')} typedText={productClass} onChoose={chooseModel} />
              </Field>
              <Field label={t('deliveryReport.deviceKind')}>
                <Input value={productType} maxLength={32} onChangeText={(text) => change({ productType: text })} />
                <Suggestions
                  texts={valuesOf(allCameras, 'cctvType')}
                  typedText={productType}
                  onChoose={(text) => change({ productType: text })}
                />
              </Field>
              <Field
                label={t('common.num')}
                required
                error={isChecked && !isCount(count) ? t('deliveryReport.countRule') : undefined}
              >
                <Input
                  value={count}
                  maxLength={5}
                  keyboardType="number-pad"
                  placeholder={t('deliveryReport.countHint')}
                  onChangeText={(text) => change({ count: text })}
                />
              </Field>
              <Field label={t('deliveryReport.productDescription')} help={`${remark.length}/${MAX_REMARK_LENGTH}`}>
                <Input
                  multiline
                  value={remark}
                  maxLength={MAX_REMARK_LENGTH}
                  placeholder={t('deliveryReport.inputProductDescription')}
                  onChangeText={(text) => change({ remark: text })}
                />
              </Field>
            </LockContext.Provider>
            {isEdit ? (
              <Button
                type="text"
                textStyle={styles.danger}
                disabled={isBusy}
                onPress={() => onStateChange(true, { ...item, isDelete: true })}
              >
                {t('common.delete')}
              </Button>
            ) : null}
            <FormFault isWrong={isChecked && !isValid} fault={fault} />
            <View style={styles.buttons}>
              <Button style={styles.button} onPress={close}>
                {t('common.cancel')}
              </Button>
              <Button type="primary" style={styles.button} loading={isBusy} onPress={confirm}>
                {t('common.confirm')}
              </Button>
            </View>
          </FormScroll>
        </>
      )}
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 1 },
  fields: { gap: space.l, paddingHorizontal: space.l, paddingBottom: space.l },
  buttons: { flexDirection: 'row', gap: space.m },
  button: { flex: 1 },
  danger: { color: Colors.danger5 },
});
