/*
 * Sends the experience from a capture flying from its cell to the player's picture, with a second
 * flight for the booster's share. The flights come from the scene's pool, and an index without a
 * seat shows nothing.
 */
using System.Numerics;

namespace Duzu;

/// <summary>Shows what a capture earned. The server keeps the account.</summary>
public sealed class ActionXpFlyAnimation : BoardAction
{
    private int index_, cell_;
    private long xp_, boosterXp_;

    public static ActionXpFlyAnimation Create(int index, int cell, long xp, long boosterXp) => new() { index_ = index, cell_ = cell, xp_ = xp, boosterXp_ = boosterXp };

    public override bool IsQueueable() => false;
    public override bool IsExecutable() => HasBoard && GameScenePrefabManager.Instance.Exists();

    public override void Start()
    {
        if (Seat(index_) is not { } seat) return;
        var from = Board!.GetWorldPositionCell(cell_, index_, 0);
        // Rush and Bolt let the flight take 1.5 seconds, other rules 1.2.
        var time = GameController.Instance.IsRush() || GameController.Instance.IsBolt() ? 1.5f : 1.2f;
        Fly(SpawnablePrefabType.NormalXp, from, xp_);
        // Starts 70 units further along y, so that the two amounts don't cover each other.
        if (boosterXp_ > 0) Fly(SpawnablePrefabType.BoosterXp, from + new Vector2(0, 70), boosterXp_);

        void Fly(SpawnablePrefabType type, Vector2 place, long xp) =>
            GameScenePrefabManager.Instance!.GetFromPool<XpFlight>(type, place).Fly(xp, seat.ProfilePicComponent.Frame.Position, time);
    }
}
