/*
 * Shows the security check once the analytics choice is confirmed or the flow is at that substep,
 * and until then asks for the choice.
 */
import { useAnalytics } from '../../../hooks/useAnalytics.ts';
import { useOnboarding } from '../../../hooks/useOnboarding.ts';
import { DataAnalytics } from './DataAnalytics.tsx';
import { SecurityCheck } from './SecurityCheck.tsx';
import styles from './Welcome.module.css';

export const Welcome = () => {
  const { activeSubStep } = useOnboarding();
  const { confirmed } = useAnalytics();
  return (
    <div className={styles.welcome}>
      {confirmed || activeSubStep === 'security-check' ? <SecurityCheck /> : <DataAnalytics />}
    </div>
  );
};
