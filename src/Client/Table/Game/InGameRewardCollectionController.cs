namespace Duzu;

/// <summary>
/// Collects rewards, also during an online game. Such a reward is collected once the table has counted it, so that it can be spent in the game.
/// </summary>
public sealed class InGameRewardCollectionController : AbstractController<InGameRewardCollectionController>
{
    private const double AckTimeoutSeconds = 15;

    private string pendingKey_ = "";
    /// <summary>The game in which the reward was asked for.</summary>
    private string roomId_ = "", instanceId_ = "", sessionKey_ = "";
    private double deadline_;
    /// <summary>Ends with whether the table has counted the reward; null while none is on its way.</summary>
    private TaskCompletionSource<bool>? complete_;

    private static GameController Games => GameController.Instance;

    public static bool CanCollectInGame =>
        GameController.NullableInstance is { Game.IsOfflineGame: false } games && games.IsActive() && !NetworkController.Instance.IsUserOffline();
    public bool IsBusy => pendingKey_.Length > 0;
    /// <summary>Told when a request for a reward has ended: true when the player has got the reward.</summary>
    public News<bool> CollectionFinished { get; } = new();

    protected override void Initialize() => Follow(Games.Processed, OnAcknowledged);

    protected override void OnDestroyed()
    {
        complete_?.TrySetResult(false);
        base.OnDestroyed();
    }

    /// <summary>Collects a reward as <see cref="Claim.Take"/> does, also in a game. Null while another one is on its way.</summary>
    /// <param name="key">What the reward belongs to: "quest".</param>
    /// <param name="gone">As in <see cref="ClaimMore{T}"/>.</param>
    public async Task<T?> Collect<T>(string key, Button button, string path, CollectInGame request, Frame? from = null, bool closes = true, Action? gone = null)
        where T : GenericReceiptGetResponse, new()
    {
        if (IsBusy) return null;
        pendingKey_ = key;
        T? answer = null;
        try
        {
            if (!CanCollectInGame) return answer = await Claim.Take<T>(button, path, request, from, closes, new() { Gone = gone });
            var game = Games.Game!;
            (request.reward_room_id, request.reward_instance_id, request.reward_session_key) =
                (roomId_, instanceId_, sessionKey_) = (game.RoomId, game.InstanceId, game.SessionKey);
            return answer = await Claim.Take<T>(button, path, request, from, closes, new() { Gone = gone, Confirm = given => Confirm(given.gameDataHash) });
        }
        finally
        {
            pendingKey_ = "";
            CollectionFinished.Tell(answer != null);
        }
    }

    private async Task<bool> Confirm(string? hash)
    {
        if (MatchesGame() && hash is { Length: > 0 })
        {
            (complete_, deadline_) = (new(), Clock.RealTime + AckTimeoutSeconds);
            Games.sendFeatureActiveRequest(hash);
            if (await complete_.Task) return true;
        }
        // It's the player's all the same: the purse has come with the answer, and the receipt brings the rest.
        UserController.Instance.FetchPlayerReceipt(false);
        LobbyTurn.ShowUnlessPlaying(static () => Claim.Explain(0, ""), instanceId_);
        return false;
    }

    private bool MatchesGame() => Games.Game is { } game && (game.RoomId, game.InstanceId, game.SessionKey) == (roomId_, instanceId_, sessionKey_);

    private void OnAcknowledged(InGamePacket packet)
    {
        if (packet is ActFeaturePacket about && about.Pid == UserController.GetCurrentUser()?.Pid) End(true);
    }

    protected override void OnFrame()
    {
        if (complete_ == null) return;
        if (!MatchesGame()) End(false);
        // A game that has ended meanwhile has nothing left to spend it on.
        else if (!Games.IsActive()) End(true);
        else if (Clock.RealTime >= deadline_)
        {
            TW.StatsController.CountV2("debug", 1, "in_game_reward_collection", "ack_timeout", pendingKey_);
            End(false);
        }
    }

    private void End(bool isCounted)
    {
        var complete = complete_;
        complete_ = null;
        complete?.TrySetResult(isCounted);
    }
}
