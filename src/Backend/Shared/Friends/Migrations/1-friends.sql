-- A row for each of the two, with the games that this one has won against the other.
CREATE TABLE friends (
  pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, friend TEXT NOT NULL REFERENCES players ON DELETE CASCADE,
  wins INTEGER NOT NULL DEFAULT 0, isNew INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (pid, friend)) WITHOUT ROWID;
CREATE INDEX friendsByFriend ON friends (friend);

CREATE TABLE friendRequests (
  receiver TEXT NOT NULL REFERENCES players ON DELETE CASCADE, sender TEXT NOT NULL REFERENCES players ON DELETE CASCADE,
  at INTEGER NOT NULL, isNew INTEGER NOT NULL DEFAULT 1, isRefused INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (receiver, sender)) WITHOUT ROWID;
CREATE INDEX friendRequestsBySender ON friendRequests (sender);

CREATE TABLE blocks (
  pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, blocked TEXT NOT NULL REFERENCES players ON DELETE CASCADE,
  PRIMARY KEY (pid, blocked)) WITHOUT ROWID;
CREATE INDEX blocksByBlocked ON blocks (blocked);

CREATE TABLE playerCodes (pid TEXT PRIMARY KEY REFERENCES players ON DELETE CASCADE, code TEXT NOT NULL UNIQUE) WITHOUT ROWID;
