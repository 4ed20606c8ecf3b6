import {Colors, Space} from '@/ui/theme';

/** The frame around anything in a list of questions that is ticked, chosen or opened. */
export const OptionFrame = {
  minHeight: 54,
  flexDirection: 'row',
  alignItems: 'center',
  gap: Space.m,
  paddingHorizontal: Space.m,
  paddingVertical: Space.s,
  borderRadius: 4,
  borderWidth: 1,
  borderColor: Colors.dividersLight,
  backgroundColor: Colors.white,
} as const;
