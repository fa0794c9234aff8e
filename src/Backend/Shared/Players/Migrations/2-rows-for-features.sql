CREATE TABLE playerStates (
  pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, name TEXT NOT NULL, version INTEGER NOT NULL, state TEXT NOT NULL,
  PRIMARY KEY (pid, name)) WITHOUT ROWID;

ALTER TABLE players ADD COLUMN lastLogin INTEGER NOT NULL DEFAULT 0;
ALTER TABLE players ADD COLUMN deletionAt INTEGER NOT NULL DEFAULT 0;
ALTER TABLE players ADD COLUMN games TEXT NOT NULL DEFAULT '{}';
UPDATE players SET state = '{}' WHERE NOT json_valid(state);
UPDATE players SET lastLogin = coalesce(state ->> 'lastLogin', 0), deletionAt = coalesce(state ->> 'deletionAt', 0), games = coalesce(state -> 'games', '{}');
INSERT INTO playerStates SELECT pid, 'DailyBonus.BonusState', 1, json_object('lastDay', state -> 'lastBonus') FROM players WHERE state -> 'lastBonus' IS NOT NULL;
ALTER TABLE players DROP COLUMN state;

-- What belongs to a player goes with the player.
ALTER TABLE ledger RENAME TO oldLedger;
DROP INDEX ledgerByPlayer;
CREATE TABLE ledger (
  id INTEGER PRIMARY KEY, pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, reason TEXT NOT NULL,
  coins INTEGER NOT NULL, cash INTEGER NOT NULL, xp INTEGER NOT NULL, at INTEGER NOT NULL);
INSERT INTO ledger SELECT * FROM oldLedger WHERE pid IN (SELECT pid FROM players);
CREATE INDEX ledgerByPlayer ON ledger (pid);
DROP TABLE oldLedger;

ALTER TABLE openBets RENAME TO oldBets;
CREATE TABLE openBets (room TEXT NOT NULL, pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, coins INTEGER NOT NULL, PRIMARY KEY (room, pid));
INSERT INTO openBets SELECT * FROM oldBets WHERE pid IN (SELECT pid FROM players);
DROP TABLE oldBets;

CREATE TABLE answers (
  id INTEGER PRIMARY KEY, pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, path TEXT NOT NULL, request TEXT NOT NULL, answer TEXT NOT NULL,
  UNIQUE (pid, path, request));
