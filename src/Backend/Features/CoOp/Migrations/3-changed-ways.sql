-- What the player has had, and what waits for them, beside the milestones that are counted: the list has been changed.
ALTER TABLE coOpMembers ADD COLUMN besides TEXT NOT NULL DEFAULT '{}';
