-- Who shares out the places of an event with whom. A group goes when its prizes are written down.
CREATE TABLE collectors (pid TEXT PRIMARY KEY REFERENCES players ON DELETE CASCADE, season INTEGER NOT NULL, team INTEGER NOT NULL, joined INTEGER NOT NULL) WITHOUT ROWID;
CREATE INDEX collectorsByTeam ON collectors (season, team);
