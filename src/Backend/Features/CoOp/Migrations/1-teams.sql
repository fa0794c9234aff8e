-- Teams of an event, and the people in them. Who has collected all that a past season has brought is no longer in its team.
CREATE TABLE coOpTeams (id INTEGER PRIMARY KEY AUTOINCREMENT, season INTEGER NOT NULL, points INTEGER NOT NULL DEFAULT 0, helped INTEGER NOT NULL DEFAULT 0);
CREATE TABLE coOpMembers (
  pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, season INTEGER NOT NULL, team INTEGER NOT NULL REFERENCES coOpTeams ON DELETE CASCADE,
  points INTEGER NOT NULL DEFAULT 0, currency INTEGER NOT NULL, claimed INTEGER NOT NULL DEFAULT 0, joined INTEGER NOT NULL, PRIMARY KEY (pid, season)) WITHOUT ROWID;
CREATE INDEX coOpMembersByTeam ON coOpMembers (team);
CREATE TABLE coOpInvitations (
  pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, sender TEXT NOT NULL REFERENCES players ON DELETE CASCADE, season INTEGER NOT NULL, PRIMARY KEY (pid, sender)) WITHOUT ROWID;
CREATE INDEX coOpInvitationsBySender ON coOpInvitations (sender);
