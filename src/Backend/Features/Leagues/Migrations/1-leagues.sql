-- Groups of one week, and who is in them. Both go when the week's prizes are written down.
CREATE TABLE leagueGroups (id INTEGER PRIMARY KEY AUTOINCREMENT, season INTEGER NOT NULL, league INTEGER NOT NULL, opened INTEGER NOT NULL, people INTEGER NOT NULL);
CREATE INDEX leagueGroupsByLeague ON leagueGroups (season, league);
CREATE TABLE leagueMembers (
  pid TEXT PRIMARY KEY REFERENCES players ON DELETE CASCADE, groupId INTEGER NOT NULL REFERENCES leagueGroups ON DELETE CASCADE,
  points INTEGER NOT NULL, at INTEGER NOT NULL) WITHOUT ROWID;
CREATE INDEX leagueMembersByGroup ON leagueMembers (groupId);
