/*
 * Shows a customer's family as a grid of cards, each with a person's size and when it was
 * measured. Clicking a card or the add button sets the editing state, which opens
 * FamilyMemberDialog over the same customer. The panel never changes the loaded list itself: the
 * dialog refreshes the family query and the cards follow from it.
 */
import type { FamilyMember } from '@mirvo/domain/api/family.ts';
import ChildCareIcon from '@mui/icons-material/ChildCare';
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { familyQuery } from '#topics/customers/api.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { RecordCard } from '#ui/CardGrid.tsx';
import { translateCodeOrWords } from '#ui/codeLabels.ts';
import { formatDateOrBlank, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { FamilyMemberDialog } from './FamilyMemberDialog.tsx';

export function FamilySizesPanel({ customerId }: { customerId: string }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const family = useQuery(familyQuery(customerId));
  // Null means that the dialog is closed, an empty object that a new member is being added, and an
  // object with a member that this one is being edited.
  const [editing, setEditing] = useState<{ member?: FamilyMember } | null>(null);

  // Without the edit right a click on a card does nothing, and without the create right there is
  // no add button. With no members either, the grid has no children and the :empty rule hides it.
  // The dialog is mounted only while editing is set, so each opening starts from fresh form
  // values.
  return (
    <Loaded query={family}>
      {(members) => (
        <Stack spacing={1.5}>
          {members.length === 0 && <Hint>{t('crm.family.empty')}</Hint>}
          <Box
            sx={{
              display: 'grid',
              gridTemplateColumns: 'repeat(auto-fill, minmax(136px, 1fr))',
              gap: 1.5,
              '&:empty': { display: 'none' },
            }}
          >
            {members.map((member) => (
              <MemberCard
                key={member.id}
                member={member}
                onOpen={() => can('customers', 'edit') && setEditing({ member })}
              />
            ))}
            {can('customers', 'create') && (
              <AddButton
                label={t('crm.family.add')}
                variant="outlined"
                sx={{ borderStyle: 'dashed', minHeight: 44, px: 1 }}
                onClick={() => setEditing({})}
              />
            )}
          </Box>
          {editing && (
            <FamilyMemberDialog customerId={customerId} member={editing.member} onClose={() => setEditing(null)} />
          )}
        </Stack>
      )}
    </Loaded>
  );
}

/**
 * The age is tested against null rather than for truth, so a baby of 0 years still gets an age
 * line. A missing size gets a chip of its own in the default tone, and a REGULAR fit is left out
 * so that only unusual fits stand out.
 */
function MemberCard({ member, onOpen }: { member: FamilyMember; onOpen: () => unknown }) {
  const t = useT();
  const { name, isChild, relation, ageYears, sizeUk, fit, measuredOn } = member;
  return (
    <RecordCard
      title={
        <>
          {isChild && <ChildCareIcon fontSize="small" sx={{ mr: 0.5, verticalAlign: 'text-bottom' }} />}
          {name}
        </>
      }
      caption={formatDateOrBlank(measuredOn)}
      onClick={onOpen}
    >
      <Hint>
        {joinParts(
          translateCodeOrWords('crm.relation', relation),
          ageYears != null && t('crm.family.age', { count: ageYears }),
        )}
      </Hint>
      <ButtonRow>
        <ToneChip
          label={sizeUk ? t('crm.family.uk', { size: sizeUk }) : t('crm.family.noSize')}
          tone={sizeUk ? 'accent' : 'default'}
        />
        {fit && fit !== 'REGULAR' && <Hint>{t(`crm.fit.${fit}`)}</Hint>}
      </ButtonRow>
    </RecordCard>
  );
}
