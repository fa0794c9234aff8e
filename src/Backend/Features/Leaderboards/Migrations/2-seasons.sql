-- A row for each season: places stay as they were, and a result is made when its player asks for it.
CREATE TABLE boardPlaces (
  pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, board TEXT NOT NULL, season INTEGER NOT NULL, country TEXT NOT NULL,
  points INTEGER NOT NULL, at INTEGER NOT NULL, hasResult INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (pid, board, season)) WITHOUT ROWID;
INSERT INTO boardPlaces (pid, board, season, country, points, at) SELECT pid, board, season, country, points, at FROM boardPoints;
DROP TABLE boardPoints;
CREATE INDEX boardPlacesInOrder ON boardPlaces (board, season, country, points DESC, at, pid);
