/*
 * Brings points, places and the figures of the HUD to the screen. ActionUpdateAllScores gives each
 * RushBase its player's score and counts down as the animations end; the last one starts
 * ActionUpdateAllRanks. Without animation the ranks don't follow, and whoever runs the step has to
 * ask for them.
 */
namespace Duzu;

/// <summary>Shows everybody's points in a Rush game. When they have been counted up, the places follow.</summary>
public sealed class ActionUpdateAllScores : BoardAction
{
    private const int Seats = 4;
    private bool animate_;
    private int updatedScoresLeft_;

    public static ActionUpdateAllScores Create(bool animate) => new() { animate_ = animate };
    public override bool IsExecutable() => HasBoard;

    public override void Start()
    {
        updatedScoresLeft_ = Seats;
        for (var seat = 0; seat < Seats; seat++)
        {
            var score = Game?.GetPlayerByIndex(seat)?.Score ?? 0;
            // A seat without a RushBase counts as done at once, or the countdown from 4 would
            // never reach 0.
            if (Board!.GetPlayerBaseByIndex(seat) is not RushBase home) OnCounted();
            else if (animate_) home.ScoreIncrementAnimation(score, OnCounted);
            else home.SetScoreWithoutAnimation(score);
        }
    }

    private void OnCounted()
    {
        if (--updatedScoresLeft_ == 0 && animate_) Run(ActionUpdateAllRanks.Create());
    }
}

/// <summary>Shows everybody's place in a Rush game. A player without points has no place, unless almost everybody has points.</summary>
public sealed class ActionUpdateAllRanks : BoardAction
{
    public static ActionUpdateAllRanks Create() => new();
    public override bool IsExecutable() => HasBoard;

    public override void Start()
    {
        if (Game is not { } game) return;
        var ranked = game.SeatedPlayers.ToArray();
        // With one player at 0 points, 1 < 2 holds and even that player shows a rank; with two at
        // 0 outside a team game, both are given 0, which is no place.
        var isFew = ranked.Count(player => player.Score == 0) < (game.IsTeamGame() ? 3 : 2);
        foreach (var player in ranked)
            if (Board!.GetPlayerBaseByIndex(player.Index) is RushBase home) home.RankUpdateAnimation(player.Score != 0 || isFew ? player.Rank : 0);
        if ((Board!.GetPlayerBaseByIndex(MyIndex) as RushBase)?.GetRank() is not { IsRankChanging: true } mine) return;
        Play(SOUNDS.RANK_CHANGE);
        // Cleared, so that one change is heard once.
        mine.IsRankChanging = false;
    }
}

public sealed class ActionUpdateInGameHud : BoardAction
{
    public static ActionUpdateInGameHud Create() => new();
    public override void Start() => PersistentComponent?.InGameHudComponent.RefreshValues();
}
