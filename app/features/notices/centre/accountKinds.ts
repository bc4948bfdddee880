// What the account is told, besides the alarms of its networks. The list of messages shows the kinds in this order.
import './demoBox';
import './score';
import './systemNotices';
import './bindRequests';
