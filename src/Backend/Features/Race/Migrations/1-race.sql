-- Races, and the people in them; the computer has the other seats. A race goes with the last one who is still in it.
CREATE TABLE races (id INTEGER PRIMARY KEY AUTOINCREMENT, season INTEGER NOT NULL, level INTEGER NOT NULL, opened INTEGER NOT NULL);
CREATE INDEX racesByLevel ON races (season, level, opened);
CREATE TABLE racers (
  race INTEGER NOT NULL REFERENCES races ON DELETE CASCADE, seat INTEGER NOT NULL, pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE,
  points INTEGER NOT NULL, at INTEGER NOT NULL, isRacing INTEGER NOT NULL, PRIMARY KEY (race, seat)) WITHOUT ROWID;
CREATE INDEX racersByPlayer ON racers (pid);
