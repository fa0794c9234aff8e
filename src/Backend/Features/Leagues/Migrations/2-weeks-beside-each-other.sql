-- A clock that is wrong for one start leads into a group of another week: the one of the right week stays.
CREATE TABLE leagueMembersByWeek (
  pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, groupId INTEGER NOT NULL REFERENCES leagueGroups ON DELETE CASCADE,
  points INTEGER NOT NULL, at INTEGER NOT NULL, PRIMARY KEY (pid, groupId)) WITHOUT ROWID;
INSERT INTO leagueMembersByWeek SELECT pid, groupId, points, at FROM leagueMembers;
DROP TABLE leagueMembers;
ALTER TABLE leagueMembersByWeek RENAME TO leagueMembers;
CREATE INDEX leagueMembersByGroup ON leagueMembers (groupId);
