-- A partner account belongs to one player.
CREATE TABLE partnerAccounts (subject TEXT PRIMARY KEY, pid TEXT NOT NULL UNIQUE REFERENCES players ON DELETE CASCADE) WITHOUT ROWID;
