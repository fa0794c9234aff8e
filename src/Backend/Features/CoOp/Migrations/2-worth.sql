-- Percent of the coins that the way brings, by the player's level when they heard of it.
ALTER TABLE coOpMembers ADD COLUMN worth INTEGER NOT NULL DEFAULT 100;
