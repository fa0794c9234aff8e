-- They were kept under their folder and class, by which some are called alike. Now it's the class alone.
UPDATE playerStates SET name = CASE name
  WHEN 'AdsMilestone.LadderState' THEN 'AdsMilestoneState'
  WHEN 'Chests.BonusState' THEN 'BonusItemState'
  WHEN 'Profile.FeedbackFeature+RatingState' THEN 'FeedbackState'
  ELSE substr(name, max(instr(name, '.'), instr(name, '+')) + 1) END;
