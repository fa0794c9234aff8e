-- Ids of the earlier version whose things somebody has taken along.
CREATE TABLE earlierPlayers (id TEXT PRIMARY KEY) WITHOUT ROWID;
