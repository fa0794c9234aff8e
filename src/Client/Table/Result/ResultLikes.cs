/*
 * Ties like buttons to player ids and keeps their counts in step with the game. A click adds one
 * locally and sends the id out; an incoming update replaces the count with its own number. Game
 * holds the counts, so a button registered later starts from them.
 */
namespace Duzu;

/// <summary>Keeps the likes on the cards of a result. The player can give one to each of the others.</summary>
public sealed class ResultScreenSocialViewController : WeakSingleTon<ResultScreenSocialViewController>
{
    private readonly Dictionary<string, CounterButton> likeEntries = [];

    private static Game? Game => GameController.NullableInstance?.Game;

    public void RegisterLikeButton(string id, CounterButton view)
    {
        // Must come before the next line, as it finds the old entry by the id the view still
        // carries.
        UnregisterLikeButton(view);
        (likeEntries[id], view.Id) = (view, id);
        view.Init(() => OnLikeClicked(id));
        // One's own card only tells.
        view.SetVisuals(Game?.GetLikeCount(id) ?? 0, id != UserController.GetCurrentUser()?.Pid);
    }

    public void UnregisterLikeButton(CounterButton view)
    {
        // If another view has taken over the id, its entry stays.
        if (likeEntries.GetValueOrDefault(view.Id) == view) likeEntries.Remove(view.Id);
        view.Init(null);
    }

    private void OnLikeClicked(string id)
    {
        if (!likeEntries.ContainsKey(id) || Game is not { } game) return;
        SoundManager.Instance.PlaySound(SOUNDS.RESULT_SCREEN_LIKE, SOUNDPOOL.COMMON);
        IncrementLike(game, id);
        GameController.Instance.SendPacket(new PlayerGamePlayLikeActionPacket(id), -1);
    }

    private void IncrementLike(Game game, string id) => likeEntries[id].SetVisuals(game.SetLikeCount(id, game.GetLikeCount(id) + 1), false);

    public void ProcessLikeUpdatePacket(GameResultSocialUpdatePacket packet)
    {
        // A count of 0 is still applied; only a missing one is skipped.
        if (packet.Likes is { } count) SetLikeState(packet.Pid, count);
    }

    private void SetLikeState(string id, int count)
    {
        // Stored even when no button is registered for the id.
        Game?.SetLikeCount(id, count);
        if (likeEntries.GetValueOrDefault(id) is not { } view || !view.Exists()) return;
        view.SetCount(count);
        view.Object.SetActive(true);
    }
}

public sealed partial class Game
{
    private readonly Dictionary<string, int> likes_ = [];

    public int GetLikeCount(string pid) => likes_.GetValueOrDefault(pid);
    public int SetLikeCount(string pid, int count) => likes_[pid] = count;
}
