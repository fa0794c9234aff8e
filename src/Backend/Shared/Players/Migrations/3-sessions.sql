-- Further devices on which a player has signed in.
CREATE TABLE sessions (token BLOB PRIMARY KEY, pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE) WITHOUT ROWID;
CREATE INDEX sessionsByPlayer ON sessions (pid);
