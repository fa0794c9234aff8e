-- What is borrowed, until when in milliseconds, and whether it's in use instead of what the player owns.
CREATE TABLE rentals (
  pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, kind TEXT NOT NULL, id TEXT NOT NULL, until INTEGER NOT NULL, isUsed INTEGER NOT NULL DEFAULT 0,
  PRIMARY KEY (pid, kind, id)) WITHOUT ROWID;
