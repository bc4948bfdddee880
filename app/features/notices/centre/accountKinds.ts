// The kinds of messages for the account, besides its networks' alarms. The list of messages shows them in this order.
import './demoBox';
import './score';
import './systemNotices';
import './bindRequests';
