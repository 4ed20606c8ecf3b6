export {plannedReminders, slotsOf} from './planned';
export {LocalNoticeScheduler, type NoticeMap} from './scheduler';
