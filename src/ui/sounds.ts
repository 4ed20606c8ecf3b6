/** The sounds of a running code. `scripts/sounds` makes them. */
export const Sounds = {
  Metronome_100bpm: require('@/assets/sounds/Metronome_100bpm.wav'),
  Metronome_110bpm: require('@/assets/sounds/Metronome_110bpm.wav'),
  Metronome_120bpm: require('@/assets/sounds/Metronome_120bpm.wav'),
  tenSecondsPulseCheck: require('@/assets/sounds/tenSecondsPulseCheck.wav'),
  StopCompressions: require('@/assets/sounds/StopCompressions.wav'),
  PrepAndGiveEpi: require('@/assets/sounds/PrepAndGiveEpi.wav'),
  PrepAndGiveAmio: require('@/assets/sounds/PrepAndGiveAmio.wav'),
  GiveEpi: require('@/assets/sounds/GiveEpi.wav'),
  GiveAmio: require('@/assets/sounds/GiveAmio.wav'),
  PrepEpi: require('@/assets/sounds/PrepEpi.wav'),
  PrepAmio: require('@/assets/sounds/PrepAmio.wav'),
} as const;
