-- How many of a country have as many points: to find a place nobody looks at all of them.
CREATE TABLE boardCounts (
  season INTEGER NOT NULL, country TEXT NOT NULL, points INTEGER NOT NULL, players INTEGER NOT NULL, PRIMARY KEY (season, country, points)) WITHOUT ROWID;
INSERT INTO boardCounts SELECT season, country, points, count(*) FROM boardPlaces WHERE board = 'COUNTRY' GROUP BY season, country, points;

CREATE TRIGGER boardPlaceTaken AFTER INSERT ON boardPlaces WHEN NEW.board = 'COUNTRY' BEGIN
  INSERT INTO boardCounts VALUES (NEW.season, NEW.country, NEW.points, 1) ON CONFLICT DO UPDATE SET players = players + 1;
END;
CREATE TRIGGER boardPlaceMoved AFTER UPDATE OF points ON boardPlaces WHEN NEW.board = 'COUNTRY' AND NEW.points <> OLD.points BEGIN
  UPDATE boardCounts SET players = players - 1 WHERE season = OLD.season AND country = OLD.country AND points = OLD.points;
  INSERT INTO boardCounts VALUES (NEW.season, NEW.country, NEW.points, 1) ON CONFLICT DO UPDATE SET players = players + 1;
END;
CREATE TRIGGER boardPlaceLeft AFTER DELETE ON boardPlaces WHEN OLD.board = 'COUNTRY' BEGIN
  UPDATE boardCounts SET players = players - 1 WHERE season = OLD.season AND country = OLD.country AND points = OLD.points;
  DELETE FROM boardCounts WHERE season = OLD.season AND country = OLD.country AND points = OLD.points AND players = 0;
END;
