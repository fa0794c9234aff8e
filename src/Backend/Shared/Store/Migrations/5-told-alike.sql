-- Who has brought friends has had so many steps of the ladder that they were told last.
UPDATE playerStates SET state = json_set(state, '$.steps', (
    SELECT count(*) FROM json_each((SELECT text FROM toldContents WHERE version = (
      SELECT version FROM told WHERE told.pid = playerStates.pid AND told.name = 'referralProgramme' ORDER BY id DESC LIMIT 1)), '$.milestones') AS step
    WHERE step.value ->> '$.target' <= state ->> '$.claimed'))
  WHERE name = 'ReferralProgrammeState' AND EXISTS (SELECT 1 FROM told WHERE told.pid = playerStates.pid AND told.name = 'referralProgramme');
-- What costs coins or cash, or is free, is the same for everybody now. Seasons, quests and events keep their versions elsewhere.
DELETE FROM told WHERE name NOT IN ('achievements', 'adsMilestone', 'bundles', 'chests', 'diceJackpot', 'diceJackpot.experiments', 'ladders', 'luckySpinner',
  'noAds', 'piggyBank', 'seasons', 'shop', 'subscriptions', 'versions', 'voice');
