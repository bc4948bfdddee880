import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { navigate } from '#/core/navigation';
import { ActivityIndicatorText } from '../common/ActivityIndicatorText';
import { ArrowListItem } from '../common/ArrowListItem';
import { BtnCommon } from '../common/BtnCommon';
import { DashLine } from '../common/DashLine';
import { ErrorMsgContent } from '../common/ErrorMsgContent';
import { LineControl } from '../common/LineControl';
import { Link } from '../common/Link';
import { MainButton } from '../common/MainButton';
import { NoData } from '../common/NoData';
import { ShadowButton } from '../common/ShadowButton';
import { SwitchControl } from '../common/SwitchControl';
import { Txt } from '../common/Txt';
import { FormInput } from '../form/FormInput';
import { FormInputWrap } from '../form/FormInputWrap';
import { Select } from '../form/Select';
import { BasicNavigate } from '../header/BasicNavigate';
import { OnlineStatusTabs } from '../header/OnlineStatusTabs';
import { MixSceneTip } from '../network/MixSceneTip';
import { NetworkItem } from '../network/NetworkItem';
import { LoadingModal } from '../overlay/LoadingModal';
import { PopUp } from '../overlay/PopUp';
import { Row } from '../screen/Row';
import { Rows as ScreenRows } from '../screen/Rows';
import { space } from '../theme';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

function Prompts() {
  const [open, setOpen] = useState<'popUp' | 'loading'>();
  const close = () => setOpen(undefined);
  return (
    <View style={styles.buttons}>
      <BtnCommon btnText="PopUp" onPressCallBack={() => setOpen('popUp')} />
      <BtnCommon btnText="LoadingModal" isBlackBg onPressCallBack={() => setOpen('loading')} />
      <PopUp
        visible={open === 'popUp'}
        iconName="zhuyi"
        headTitle={words('Rename the access point?', '重命名无线 AP？')}
        isTextInput
        iptDefaultValue={words('Lobby', '大厅')}
        sureText={words('Rename', '重命名')}
        calcelText={words('Cancel', '取消')}
        isSureCallBack={close}
        isCancelCallBack={close}
      />
      <LoadingModal visible={open === 'loading'} backdropPressToClose isTimeOutCloseModal timeOut={3} />
    </View>
  );
}

function Forms() {
  const [hours, setHours] = useState<string | number>(24);
  const [address, setAddress] = useState('192.168.1');
  return (
    <>
      <FormInput iconName="email" placeholder={words('E-mail', '邮箱')} />
      <FormInput value={address} onChangeText={setAddress} autoCheckType="ip" />
      <FormInputWrap headTitle={words('Company', '公司')} isRequiedTips placeholder={words('Name', '名称')} />
      <Select value={hours} onChange={setHours} style={styles.select}>
        <Select.Option value={24}>{words('Last 24 hours', '最近 24 小时')}</Select.Option>
        <Select.Option value={168}>{words('Last 7 days', '最近 7 天')}</Select.Option>
      </Select>
      <ErrorMsgContent errorMsg={words('Enter the name of the company.', '请输入公司名称。')} />
    </>
  );
}

function Rows() {
  const [on, setOn] = useState(true);
  return (
    <>
      <LineControl
        switchText={words('Speed test', '网络测速')}
        iconName="cesu_new"
        badgeText={words('New', '新')}
        isNeedRight
        borderPosition="bottom"
      />
      <LineControl switchText={words('Guest Wi-Fi', '访客 Wi-Fi')} isSwitch enable={on} onValueChange={setOn} />
      <SwitchControl switchText="PoE" enable={on} onValueChange={setOn} />
      <ArrowListItem title={words('Version', '版本')} subtitle="1.0" fontname="guanyu" style={styles.flush} />
    </>
  );
}

/** The components that screens of several areas share. */
const samples: Record<string, () => ReactNode> = {
  BtnCommon: () => (
    <View style={styles.buttons}>
      <BtnCommon btnText={words('Save', '保存')} />
      <BtnCommon btnText={words('Saving', '保存中')} isShowLoading disAbled />
    </View>
  ),
  'ShadowButton, MainButton, Link': () => (
    <>
      <ShadowButton value={words('Submit', '提交')} />
      <MainButton value={words('Next', '下一步')} />
      <Link to="KitDemo" value={words('All controls', '全部控件')} />
    </>
  ),
  'PopUp, LoadingModal': () => <Prompts />,
  'FormInput, FormInputWrap, Select, ErrorMsgContent': () => <Forms />,
  'LineControl, SwitchControl, ArrowListItem': () => <Rows />,
  'BasicNavigate, OnlineStatusTabs': () => (
    <>
      <BasicNavigate
        configStepText={[words('Project', '项目'), words('Internet', '外网'), words('Wi-Fi', '无线')]}
        step={1}
      />
      <OnlineStatusTabs activeTab={0} />
    </>
  ),
  NetworkItem: () => (
    <NetworkItem
      networkItem={{
        networkName: words('Harbour View Hotel', '海景酒店'),
        syncNimboStatus: 'SYNCOK',
        createTime: Date.UTC(2024, 2, 5),
      }}
    />
  ),
  MixSceneTip: () => (
    <MixSceneTip text={words('Serves only part of this network', '仅支持该网络的部分设备')} rightIcon />
  ),
  DashLine: () => <DashLine len={38} isFault />,
  'ActivityIndicatorText, NoData': () => (
    <>
      <ActivityIndicatorText text={words('Reading', '读取中')} marginTop={0} />
      <NoData />
    </>
  ),
  Txt: () => Object.entries(Txt).map(([name, Style]) => <Style key={name}>{name}</Style>),
};

const pages: Record<string, [english: string, chinese: string]> = {
  ChartDemo: ['Charts', '图表'],
  WebChartDemo: ['Charts from a page', '网页图表'],
  TopologyDemo: ['Topology', '拓扑'],
  TopologyMapDemo: ['Topology map', '拓扑图'],
  MediaDemo: ['Pictures and sharing', '图片与分享'],
  WebPageDemo: ['Web pages', '网页'],
};

export default function ComonComponents() {
  return (
    <DemoScreen title={words('Shared components', '公共组件')}>
      <ScreenRows>
        {Object.entries(pages).map(([route, name]) => (
          <Row key={route} title={words(...name)} onPress={() => navigate(route)} />
        ))}
      </ScreenRows>
      {Object.entries(samples).map(([name, draw]) => (
        <Sample key={name} title={name}>
          {draw()}
        </Sample>
      ))}
    </DemoScreen>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', margin: -10 },
  select: { alignSelf: 'flex-start' },
  flush: { paddingHorizontal: 0, gap: space.s },
});
