import '#/features/account/watchers';
import '#/features/notices/push/initPushClient';
import './watchers';
import { LogBox } from 'react-native';
import { paintStatusBar } from '#/core/helpers/statusBar';
import { runWatchers } from '#/core/store/store';
import { connect } from './connect';
import { installExceptionHandler } from './exceptionHandler';

LogBox.ignoreAllLogs();
paintStatusBar('dark-content', 'rgba(255,255,255,0.5)');
installExceptionHandler();
connect();
// All modules that register watchers have been loaded by now.
runWatchers();
