using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>Shows at every seat how many tokens its player has taken in this game. A token that is taken flies to the seat.</summary>
public sealed class CollectionEventGameUi
{
    private const float TokenSize = 84, MultiplierStays = 3;

    private readonly Dictionary<string, CollectionPlayerUI> PlayerUis = [];
    private CollectionLeftNotification? tokenLeftNotification;
    private GlobalLeaderboardRankSurfacingUi? collectionLeaderboardRankChangerUi;

    public void RefreshAllUserProgress(ComponentHolder table, Game game, Dictionary<string, int> progresses)
    {
        foreach (var player in game.SeatedPlayers)
            if (progresses.GetValueOrDefault(player.Pid) is > 0 and var count && GetPlayerUi(table, player) is { IsAwaiting: false } counter)
                counter.Show(count);
    }

    /// <param name="from">The place of the token in the world.</param>
    /// <param name="total">How many tokens the player has with it.</param>
    public void OnTokenCollected(ComponentHolder table, GamePlayer player, Vector2 from, int total)
    {
        if (GetPlayerUi(table, player) is not { } counter) return;
        var isMe = player.Index == GameController.Instance.MyIndex;
        SoundManager.Instance.PlaySound(isMe ? SOUNDS.COLLECTION_TOKEN : SOUNDS.COLLECTION_COLLECT, SOUNDPOOL.GAME);
        counter.Await(total);
        CoinFlight.Start(table.WorldCanvas, CollectionEventController.Instance.TokenArt, from, counter.Icon, 1, TokenSize).OnKill(counter.Arrive);
    }

    /// <summary>Says how many tokens are left, when nothing more important is to be said.</summary>
    public void ShowCollectionTokenLeft(ComponentHolder table, int count) =>
        GameToasterQueueManager.Instance.Enqueue(ToasterPriority.CE_TOKEN_LEFT, () => ShowLeft(table, count));

    private IEnumerator ShowLeft(ComponentHolder table, int count)
    {
        if (!table.Exists()) yield break;
        Tell(table, "COLLECTION_LEFT", $"{count}", CollectionLeftNotification.Stays);
        yield return Wait.Seconds(CollectionLeftNotification.Stays);
    }

    /// <summary>Shows at the end of the game who has taken the most tokens, and the bonus for that.</summary>
    public void ShowMostCollected(ComponentHolder table, GamePlayer player, int count) =>
        GameToasterQueueManager.Instance.Enqueue(ToasterPriority.CE_MOST_COLLECTED, () => ShowMost(table, player, count));

    private static IEnumerator ShowMost(ComponentHolder table, GamePlayer player, int count)
    {
        if (!table.Exists()) yield break;
        Views.Create<CollectedMostNotification>("Board/CollectedMost", table.boardComponent.Object).Show(player, count);
        yield return Wait.Seconds(CollectedMostNotification.Stays);
    }

    public void ShowCollectionMultiplierActivated(ComponentHolder table, string modifier) => Tell(table, "COLLECTION_COUNT_MORE", modifier, MultiplierStays);

    private void Tell(ComponentHolder table, string token, string number, float seconds)
    {
        if (tokenLeftNotification.Exists()) tokenLeftNotification!.Object.Destroy();
        tokenLeftNotification = Views.Create<CollectionLeftNotification>("Board/CollectionLeft", table.boardComponent.Object);
        tokenLeftNotification.Show(token, number, seconds);
    }

    /// <summary>Shows that a token has brought the player past others.</summary>
    public void ShowRankChange(ComponentHolder table, IReadOnlyList<LeaguePlayerInfo> players, LeaguePlayerInfo me)
    {
        // One after the other would take too long.
        if (collectionLeaderboardRankChangerUi.Exists()) return;
        collectionLeaderboardRankChangerUi = Views.Create<GlobalLeaderboardRankSurfacingUi>("Board/CollectionRank",
            table.InGameHudComponent.Layout.Advice.Object);
        collectionLeaderboardRankChangerUi.StartRoutine(collectionLeaderboardRankChangerUi.AnimateCellsForRankChange(players, me));
    }

    /// <summary>The counter at a player's seat; null while nobody is shown there.</summary>
    private CollectionPlayerUI? GetPlayerUi(ComponentHolder table, GamePlayer player)
    {
        if (PlayerUis.TryGetValue(player.Pid, out var counter) && counter.Exists()) return counter;
        if (table.PlayerController.GetPlayerComponent(player.Index) is not { } seat) return null;
        return PlayerUis[player.Pid] = Views.Create<CollectionPlayerUI>("Board/CollectionCounter", seat.ProfilePicComponent.Object);
    }

    public void Clear()
    {
        foreach (var counter in PlayerUis.Values)
            if (counter.Exists()) counter.Object.Destroy();
        PlayerUis.Clear();
        if (collectionLeaderboardRankChangerUi.Exists()) collectionLeaderboardRankChangerUi!.Object.Destroy();
    }
}

public sealed class CollectionPlayerUI : Component
{
    [Bound] private Picture tokenIcon = null!;
    [Bound] private Label collectedProgressValue = null!;
    private int awaited_;

    public Frame Icon => tokenIcon.Frame;
    /// <summary>Whether a token is on its way.</summary>
    public bool IsAwaiting => awaited_ > 0;

    protected override void OnCreated() => tokenIcon.Art = CollectionEventController.Instance.TokenArt;

    public void Show(int count) => collectedProgressValue.Text = $"{count}";
    public void Await(int total) => awaited_ = total;

    public void Arrive()
    {
        if (!this.Exists() || awaited_ == 0) return;
        Show(awaited_);
        awaited_ = 0;
    }
}

/// <summary>Who has taken the most tokens of the game, and what that brings.</summary>
public sealed class CollectedMostNotification : Component
{
    internal const float Stays = 3.5f;
    private const float Appears = .3f;

    [Bound] private Portrait profilePicComponent = null!;
    [Bound] private Picture CollectionIcon = null!;
    [Bound] private Label CollectedTokenCounText = null!;

    public void Show(GamePlayer player, int count)
    {
        profilePicComponent.Show(player.Pid, player.SnAvt);
        if (player.QuestAssetUsed.GetValueOrDefault("frame") is { Length: > 0 } frame)
            profilePicComponent.ShowFrame(frame, player.QuestAssetUsedLevel.GetValueOrDefault("frame"));
        CollectionIcon.Art = CollectionEventController.Instance.TokenArt;
        CollectedTokenCounText.UpdateTokenAndRefresh("COLLECTION_MOST", ("NUM", $"{count}"));
        Frame.Scale = default;
        new Sequence().Append(Frame.Scale(1, Appears).Ease(Ease.OutBack)).Wait(Stays - 2 * Appears).Append(Frame.Scale(0, Appears)).Append(Object.Destroy)
            .Target(this).CompleteWhenStopped();
    }
}

/// <summary>Says for a moment how many tokens are left on the board, or by how much they count more.</summary>
public sealed class CollectionLeftNotification : Component
{
    internal const float Stays = 2;
    private const float Appears = .3f;

    [Bound] private Picture CollectionIcon = null!;
    [Bound] private Label CollectionLeftCountText = null!;

    public void Show(string token, string number, float seconds)
    {
        CollectionIcon.Art = CollectionEventController.Instance.TokenArt;
        CollectionLeftCountText.UpdateTokenAndRefresh(token, ("NUM", number));
        Frame.Scale = default;
        new Sequence().Append(Frame.Scale(1, Appears).Ease(Ease.OutBack)).Wait(seconds).Append(Frame.Scale(0, Appears)).Append(Object.Destroy)
            .Target(this).CompleteWhenStopped();
    }
}
