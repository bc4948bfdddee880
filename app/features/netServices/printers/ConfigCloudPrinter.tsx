/*
 * Holds the printer form as one record that the fields and sheets change through `change`. Every
 * render checks the whole record, but the faults found appear only after the first attempt to
 * save. `submit` then either reports a fault or runs `saving`, which stores the printer and closes
 * the page or opens the result. Three versions of the form matter: `firstForm` as opened, `form`
 * as edited and `savedForm` as last saved by adding.
 */
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { addressKeyboard } from '#/components/form/AddressFields';
import { ChoiceField } from '#/components/form/ChoiceField';
import { complaint } from '#/components/form/FormInput';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { recoveryAction } from '#/components/screen/recoveryAction';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { back, navigate, navigateByName, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { allManuList, type CloudPrinterRecord, linkModeList, printerFaults, usePrinterMakers } from './cloudPrinterApi';
import { OptionListSheet } from './OptionListSheet';
import { PrinterModelPicker } from './PrinterModelPicker';
import { changesOf, emptyForm, formOf, makerName } from './printerForm';
import { savePrinter } from './printers';
import { ShareNameHelp } from './ShareNameHelp';
import { printersKey } from './usePrinters';

/** By then the sheet on which the connection was chosen has closed. */
const HELP_DELAY_MS = 200;

/**
 * One state value names the open sheet, so no two of them are open at once; undefined means none.
 */
type SheetName = 'maker' | 'model' | 'linkMode' | 'help';

/**
 * The form in which the user adds a printer to a network or, with `isEdit`, changes the printer `printerData`. After
 * adding one, the result page opens.
 */
export default function ConfigCloudPrinter({ route }: ScreenProps<'ConfigCloudPrinter'>) {
  const t = I18n.t;
  const words = (key: string) => t(`ConfigCloudPrinter.${key}`);
  const { network, isEdit, printerData, refreshData, successCallback, backPage, loadData } = route.params;

  // Only the state of this read is used here: the maker field stays disabled until there is data,
  // and an error brings up a notice. The makers themselves are looked up in `allManuList`.
  const makers = usePrinterMakers();
  // Computed once, when the page opens, so a later render can't shift the starting point that
  // `savePrinter` gets beside the edited form.
  const [firstForm] = useState(() => (isEdit && printerData ? formOf(printerData) : emptyForm));
  const [form, setForm] = useState(firstForm);
  // Unsaved changes are measured against this and not against `firstForm`. Once a new printer is
  // saved, it takes over the form's values, so the form below the result page no longer counts as
  // changed.
  const [savedForm, setSavedForm] = useState(firstForm);
  const [openSheet, showSheet] = useState<SheetName>();
  const [isChecked, setChecked] = useState(false);
  // Never replaced, so each attempt to save passes the same object to `savePrinter`, and what one
  // attempt leaves in it is there for the next.
  const [earlierSave] = useState({});
  // Merges into the latest form, not the one of this render, so two changes in quick succession
  // don't undo each other.
  const change = (fields: Partial<CloudPrinterRecord>) => setForm((currentForm) => ({ ...currentForm, ...fields }));
  const closeSheet = () => showSheet(undefined);

  const { manufactor, productClass, linkModeIndex, printerIp, printerSharedName, position, labelName } = form;
  // The form has no field for `connectionType`, so the check takes it from the stored printer;
  // without `printerData` it is undefined.
  const allFaults = printerFaults({ ...form, connectionType: printerData?.connectionType });
  const shownFaults = isChecked ? allFaults : {};
  // Undefined while no connection is chosen, which hides the fields for the address and the share
  // name.
  const mode = linkModeList[linkModeIndex];
  const models = allManuList.find(({ manufacture }) => manufacture === manufactor)?.list ?? [];

  /** A new maker clears the model. */
  const chooseMaker = (isConfirmed: boolean, choice?: { selectChannel: string }) => {
    closeSheet();
    if (!isConfirmed || !choice) return;
    const { selectChannel: name } = choice;
    const maker = allManuList.find((listedMaker) => listedMaker.name === name);
    // Choosing the current maker again must not reach `change`, which would clear the model.
    if (maker && maker.manufacture === manufactor) return;
    // A name that isn't listed leaves `manufactor` empty, and `openModels` then asks for a maker
    // first.
    change({ manufactor: maker?.manufacture ?? '', manufactName: name, productClass: '' });
  };
  const openModels = () => {
    if (manufactor) showSheet('model');
    else toast.showCenterTips(t('CloudPrinterMgr.attention1'));
  };
  const chooseModel = (isConfirmed: boolean, { selectChannel: model }: { selectChannel: string }) => {
    closeSheet();
    if (!isConfirmed) return;
    if (!model) return toast.showCenterTips(t('CloudPrinterMgr.selectModal'));
    // The user never sees the driver: it follows from the model and becomes empty if the model
    // isn't among this maker's.
    change({ productClass: model, driver: models.find((otherModel) => otherModel.model === model)?.driver ?? '' });
  };
  const reportMissingModel = () => {
    closeSheet();
    navigateByName('Suggestion', { network });
  };
  const chooseLinkMode = (isConfirmed: boolean, index: number) => {
    closeSheet();
    if (!isConfirmed) return;
    change({ linkModeIndex: index });
    // A shared connection needs a share name, so its help opens unasked. `closeSheet` has run by
    // now, and the delay keeps the two sheets from overlapping.
    if (linkModeList[index]?.isShared) setTimeout(() => showSheet('help'), HELP_DELAY_MS);
  };

  /** Saves the printer. The page of an existing printer then closes; for a new one, the result page opens. */
  const saving = useWrite(
    async () => {
      // If this throws, `loadData` isn't reached, so a failed save doesn't mark printing as in
      // use.
      const printer = await savePrinter(network, firstForm, form, earlierSave);
      // The first printer puts cloud printing into use, even if the user has left this page.
      if (!isEdit) loadData?.();
      return printer;
    },
    printersKey(network),
    (printer) => {
      if (isEdit) {
        toast.success(words('saveSuccess'), 2000);
        refreshData?.();
        return back(route);
      }
      // The form stays open below the result, unless `successCallback` closes it.
      setSavedForm(form);
      successCallback?.(route);
      // The saved printer is spread last: its fields win over the typed ones, and what it lacks
      // stays as entered.
      const printerInfo = { ...form, ...printer };
      navigate('AddPrinterResult', {
        network,
        isEdit,
        printerInfo,
        linkModeList,
        refreshData,
        backPage,
        loadData,
        addSuccess: true,
      });
    },
  );
  const lookOnly = lookOnlyNote(network);
  // `changesOf` returns an object whose keys are the changed fields, so no keys means nothing to
  // lose. While a save runs, or where the user may only look, `useWayBack` is told that nothing is
  // unsaved.
  const isChanged = Object.keys(changesOf(savedForm, form)).length > 0;
  useHeader({
    title: words(isEdit ? 'title2' : 'title1'),
    subtitle: network.networkName,
    onBack: useWayBack(route, isChanged && !lookOnly && !saving.isBusy),
  });
  const submit = () => {
    trackEvent(eventRecords.evClickSavePrinter, { isEdit }, { network });
    setChecked(true);
    // Reads `allFaults`, because `shownFaults` still has this render's value after
    // `setChecked(true)` and would be empty on the first press. One fault is enough to stop the
    // save: the toast names the first, while the fields mark all that they show.
    const [fault] = Object.values(allFaults);
    if (fault) toast.showCenterTips(fault, 2000);
    else saving.run();
  };

  // The address has a second source of errors: until a save is attempted, `complaint` can already
  // object to what is typed, and afterwards a fault from the check takes precedence. The notice
  // about makers waits until no read is running, so it disappears during a retry.
  return (
    <Screen
      isLocked={saving.isBusy}
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <Button type="primary" loading={saving.isBusy} onPress={submit}>
            {words(isEdit ? 'bottomBn2' : 'bottomBn1')}
          </Button>
        )
      }
    >
      {makers.error && !makers.isFetching ? (
        <Notice onlyShows text={words('noMakers')} {...recoveryAction(makers.error, makers.refetch, true)} />
      ) : null}
      <Card style={styles.form}>
        <ChoiceField
          required
          label={words('manufact')}
          value={makerName(manufactor)}
          error={shownFaults.manufactor}
          disabled={!makers.data}
          onPress={() => showSheet('maker')}
        />
        <ChoiceField
          required
          label={words('productClass')}
          value={productClass}
          error={shownFaults.productClass}
          onPress={openModels}
        />
        <ChoiceField
          required
          label={words('linkMode')}
          value={mode?.name ?? ''}
          error={shownFaults.linkModeIndex}
          onPress={() => showSheet('linkMode')}
        />
        {mode ? (
          <Field
            label={mode.modeIpName}
            required
            help={words('addressHelp')}
            error={shownFaults.printerIp ?? complaint(printerIp, 'ip')}
          >
            <Input
              value={printerIp}
              onChangeText={(text) => change({ printerIp: text.trim() })}
              placeholder={mode.modeIpTip}
              keyboardType={addressKeyboard}
            />
          </Field>
        ) : null}
        {mode?.isShared ? (
          <Field
            label={words('shareName')}
            required
            error={shownFaults.printerSharedName}
            extra={
              <Press onlyShows reach={12} onPress={() => showSheet('help')}>
                <Text style={styles.link}>{words('help')}</Text>
              </Press>
            }
          >
            <Input
              value={printerSharedName}
              onChangeText={(text) => change({ printerSharedName: text })}
              placeholder={words('shareNameTip')}
            />
          </Field>
        ) : null}
        <Field label={words('position')}>
          <Input
            value={position}
            onChangeText={(text) => change({ position: text })}
            placeholder={words('posiTip')}
            autoCapitalize="sentences"
          />
        </Field>
        <Field label={words('labelName')} required error={shownFaults.labelName}>
          <Input
            value={labelName}
            onChangeText={(text) => change({ labelName: text })}
            placeholder={words('labelTip')}
            autoCapitalize="sentences"
          />
        </Field>
      </Card>
      <ListPickerModal
        isOpen={openSheet === 'maker'}
        initItem={makerName(manufactor)}
        modalTitle={words('selectManufact')}
        dataList={allManuList.map(({ name }) => name)}
        onCloseModal={chooseMaker}
      />
      <PrinterModelPicker
        isOpen={openSheet === 'model'}
        initItem={productClass}
        modalTitle={words('selectProduct')}
        dataList={models.map(({ model }) => model)}
        feedbackText={words('cannotFind')}
        onFeedback={reportMissingModel}
        onCloseModal={chooseModel}
      />
      <OptionListSheet
        isOpen={openSheet === 'linkMode'}
        initTitle={words('selectLinkMode')}
        showList={linkModeList}
        selectedIndex={linkModeIndex}
        onClosed={chooseLinkMode}
      />
      <ShareNameHelp isOpen={openSheet === 'help'} onClose={closeSheet} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  form: { gap: space.l },
  link: { ...type.label, color: Colors.primary5 },
});
