export {plannedReminders} from './planned';
export {LocalNoticeScheduler, type NoticeMap} from './scheduler';
