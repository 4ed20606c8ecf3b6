/*
 * Lists the hospitals as radio buttons in a dialog, with the choice of all of them at the end. It
 * keeps no state: the caller says which id is current and whether the dialog is visible, and hears
 * of a press through changeFunction.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {FacilityFilterEntry} from '@/scenariomodel/teams/state';
import {Icon} from '@/ui/icons/Icon';
import {ModalPage} from '@/ui/ModalPage';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

interface FacilityFilterModalProps {
  visible: boolean;
  /**
   * When it is left out, the row for all facilities is the only one. An entry with the id 0 is
   * dropped, because ALL has that id and ids serve as keys: 0, 3, 5 becomes 3, 5, 0.
   */
  facilityList?: readonly FacilityFilterEntry[];
  /** 0 for all. */
  currentFilter?: number;
  closeFunction: () => void;
  /**
   * Gets the id and the name as they stand in the entry, not the label on the row. A press doesn't
   * call closeFunction, so closing after a choice is up to the caller.
   */
  changeFunction: (id: number, name: string) => void;
}

const ALL = {id: 0, name: ''};

/** Narrows the search for colleagues to one hospital. */
export const FacilityFilterModal = ({
  visible,
  facilityList = [],
  currentFilter = 0,
  closeFunction,
  changeFunction,
}: FacilityFilterModalProps) => (
  <ModalPage visible={visible} title="Apply Search Filters" onClose={closeFunction} buttons={[]}>
    <Text style={styles.heading}>Select Facility for Search</Text>
    <View role="radiogroup" aria-label="Select Facility for Search">
      {[...facilityList.filter(({id}) => id), ALL].map(({id, name}) => (
        <Touchable
          key={id}
          role="radio"
          aria-checked={id === currentFilter}
          aria-label={name || 'All Facilities'}
          reach="none"
          onPress={() => changeFunction(id, name)}
          style={styles.row}
        >
          <Text style={styles.name}>{name || 'All Facilities'}</Text>
          <Icon
            name={id === currentFilter ? 'checkmark-circle' : 'ellipse-outline'}
            size={28}
            color={Colors.blueBase}
          />
        </Touchable>
      ))}
    </View>
  </ModalPage>
);

const styles = createStyles({
  heading: {...Type.note, fontWeight: '700', color: Colors.mediumGrey},
  row: {
    minHeight: Metrics.touchTarget,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.m,
    paddingVertical: Space.s,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  name: {...Type.body, flex: 1, color: Colors.navigationBackground},
});
