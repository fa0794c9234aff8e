-- What a player had when they sat down: the highest bet that they could pay counts more for events
ALTER TABLE openBets ADD COLUMN purse INTEGER NOT NULL DEFAULT 0;
