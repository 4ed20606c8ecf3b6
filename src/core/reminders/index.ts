export {plannedReminders, remindsAlike} from './planned';
export {LocalNoticeScheduler, type NoticeMap} from './scheduler';
