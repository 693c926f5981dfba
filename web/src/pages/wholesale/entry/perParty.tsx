import type { ComponentType } from 'react';
import { useSearchParams } from 'react-router';

/** An entry screen that begins anew when its address comes to name another party. */
export function perParty(Screen: ComponentType): ComponentType {
  return function PerParty() {
    return <Screen key={useSearchParams()[0].get('party')} />;
  };
}
