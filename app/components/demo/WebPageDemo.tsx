/*
 * Offers rows that open web pages on a screen of their own, and shows one more page embedded in
 * this screen. The first two rows go to the same route and differ only in the address and title
 * they pass. The last row loads nothing: it puts the failure view on top as an overlay.
 */
import { StyleSheet, View } from 'react-native';
import { navigate } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { Row } from '../screen/Row';
import { Rows } from '../screen/Rows';
import { radius } from '../theme';
import { CommonWebView2 } from '../web/CommonWebView2';
import { NoAccessView } from '../web/NoAccessView';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

/**
 * The view's refresh callback is the overlay's close function, so asking for a refresh here takes
 * the view away and loads no page.
 */
const showFailure = () => overlays.show({ kind: 'element', render: (close) => <NoAccessView refresh={close} /> });

/** Opens web pages within the application. */
export default function WebPageDemo() {
  const url = `${getS2b2cUrl()}/requests`;
  return (
    <DemoScreen title={words('Web pages', '网页')}>
      <Rows>
        <Row
          title={words('A page of the cloud', '云端页面')}
          note={words('It may ask the application for something.', '可向应用发起请求。')}
          onPress={() => navigate('OvraViewCommon', { title: words('Requests', '请求'), url })}
        />
        <Row
          title={words('A page from elsewhere', '外部页面')}
          note={words('It is shown, and nothing else.', '仅展示，不能调用应用。')}
          onPress={() => navigate('OvraViewCommon', { url: 'https://example.com/' })}
        />
        <Row title={words('A page that does not come', '无法加载的页面')} onPress={showFailure} />
      </Rows>
      <Sample title={words('Inside a screen', '嵌入页面')}>
        <View style={styles.page}>
          <CommonWebView2 webUrl={`${getS2b2cUrl()}/welcome`} />
        </View>
      </Sample>
    </DemoScreen>
  );
}

/**
 * The fixed height bounds the embedded page, and the hidden overflow cuts it to the rounded
 * corners.
 */
const styles = StyleSheet.create({ page: { height: 180, borderRadius: radius.tile, overflow: 'hidden' } });
