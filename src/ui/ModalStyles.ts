/*
 * Holds the shared styles of full-screen modals, built from the theme. They are made once, when
 * the module loads, so the room for a notch (30 instead of 10 above the header) is also decided
 * then.
 */
import {hasNotch} from '@/platform/device';
import {createStyles} from '@/platform/sizes';

import {Colors, Metrics, Space, Type} from './theme';

/**
 * The base of the dark and the grey footer. `modalFooterPlain` doesn't contain it and sets only
 * background and upper border, so it has to be laid over one of those two.
 */
const footer = {minHeight: 54, alignItems: 'center', justifyContent: 'center', padding: Space.m} as const;
/**
 * Used under two names, `footerText` and `modalFooterText`; a change here reaches both.
 */
const label = {
  ...Type.body,
  color: Colors.white,
  fontWeight: 'bold',
  textAlign: 'center',
} as const;

/**
 * The layout of a full-screen modal: a header row with the close button and the title, the scrolling content, and
 * one footer button or a row of them.
 */
export const ModalStyles = createStyles({
  modalBackground: {flex: 1, backgroundColor: Colors.white},
  modalContent: {flex: 1, backgroundColor: Colors.background},
  modalHeader: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingTop: hasNotch() ? 30 : 10,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  closeButton: {
    width: Metrics.touchTarget,
    height: Metrics.touchTarget,
    alignItems: 'center',
    justifyContent: 'center',
  },
  iconImage: {width: 24, height: 24, resizeMode: 'contain', tintColor: Colors.lightBlueBackground},
  titleWrapper: {flex: 1},
  modalMain: {flex: 1},
  modalInnerContainer: {flexGrow: 1, alignItems: 'center', paddingVertical: Space.l},
  modalInnerWrapper: {width: '100%', maxWidth: Metrics.columnWidth, paddingHorizontal: Space.l},
  modalFooter: {...footer, backgroundColor: Colors.navigationBackground},
  modalFooterCancel: {...footer, backgroundColor: Colors.mediumGrey},
  modalFooterPlain: {backgroundColor: Colors.white, borderTopWidth: 1, borderTopColor: Colors.dividersLight},
  modalFooterContainer: {flexDirection: 'row'},
  modalFooterButton: {flex: 1},
  footerText: label,
  modalFooterText: label,
});
