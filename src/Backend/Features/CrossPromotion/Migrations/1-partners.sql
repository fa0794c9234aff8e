-- A partner account belongs to one player, and pays only once, whatever becomes of them.
CREATE TABLE partnerAccounts (subject TEXT PRIMARY KEY, pid TEXT UNIQUE REFERENCES players ON DELETE SET NULL) WITHOUT ROWID;
