/*
 * Puts a torch on the picture of the player's own seat and of other seats with points. Show clears
 * the earlier badges and creates new ones; AnimateSelfStreak then sends the player's own one off,
 * so it gives null until Show has found that seat.
 */
namespace Duzu;

/// <summary>The small torches at the seats: everybody sees who is on a streak.</summary>
public sealed class StreakEventGameUI
{
    private const float FlightTime = .6f, FlightScale = 5;

    private readonly List<StreakEventPlayerUI> badges_ = [];
    private StreakEventPlayerUI? own_;

    public void Show(Game game, Dictionary<string, int> points, int ownPoints)
    {
        Hide();
        foreach (var player in game.SeatedPlayers)
        {
            var isMe = player.Index == game.MyIndex;
            var many = isMe ? ownPoints : points.GetValueOrDefault(player.Pid);
            // Others without points get no torch, but the player's own seat gets one even at 0. A
            // seat that has no component yet is passed over.
            if (!isMe && many == 0 || ActionController.Instance.componentHolder_?.PlayerController.GetPlayerComponent(player.Index) is not { } seat) continue;
            var badge = Views.Create("Board/StreakBadge", seat.ProfilePicComponent.Object).GetComponent<StreakEventPlayerUI>()!;
            badge.Init(many);
            badges_.Add(badge);
            if (isMe) own_ = badge;
        }
    }

    public void Hide()
    {
        // Goes by the list, not by the seats, so it also finds a badge that Fly has moved to
        // another parent.
        foreach (var badge in badges_)
            if (badge.Exists()) badge.Object.Destroy();
        badges_.Clear();
        own_ = null;
    }

    /// <summary>The own flame grows and flies into the middle. Null when there is none.</summary>
    public Tween? AnimateSelfStreak() => own_.Exists() ? own_!.Fly(FlightTime, FlightScale) : null;
}

/// <summary>One of them.</summary>
public sealed class StreakEventPlayerUI : Component
{
    [Bound] private StreakFire Fire = null!;

    public void Init(int points) => Fire.Init(points);

    public Tween Fly(float seconds, float scale)
    {
        Object.SetParent(ActionController.Instance.componentHolder_!.WorldCanvas, true);
        Frame.Move(default, seconds).Ease(Ease.InQuad);
        // Both tweens take the same time, so this one stands for the whole flight. The scale is
        // relative: from 2, a factor of 5 ends at 10.
        return Frame.Scale(Frame.Scale.X * scale, seconds).Ease(Ease.InQuad);
    }
}
