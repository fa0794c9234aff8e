namespace Duzu;

/// <summary>The server's word for what the player owns, fetched after games and purchases.</summary>
public sealed partial class UserController
{
    private bool receiptFetchInProgress_;
    private Action<bool>? onReceiptFetch_;

    public bool IsReceiptFetchInProgress() => receiptFetchInProgress_;

    /// <summary>Told at the end of every fetch whether it failed.</summary>
    public void AddReceiptFetchListener(Action<bool> listener) => onReceiptFetch_ += listener;
    public void RemoveReceiptFetchListener(Action<bool> listener) => onReceiptFetch_ -= listener;

    /// <param name="fromLobby">A game has just ended.</param>
    public void FetchPlayerReceipt(bool fromLobby)
    {
        if (receiptFetchInProgress_ || user_ is not { } model || SessionController.Instance.OnlineLoginInProgress) return;
        // The receipt tells how the achievements stand: it is compared with all that was counted here.
        if (AchievementController.Instance.IsAchievementRunning()) AchievementController.Instance.AchievementData!.FlushDelta();
        receiptFetchInProgress_ = true;
        model.Receipt = "";
        var form = new Dictionary<string, string> { ["access_token"] = model.AccessToken, ["pid"] = model.Pid };
        if (fromLobby) form["source"] = "game_end";
        var pid = model.Pid;
        NetworkController.Instance.PostRequestAsync<ReceiptGetResponse>(Api("/receipt/get"), form, answer => OnReceiptGetComplete(answer, pid));
    }

    private void OnReceiptGetComplete(ResponsePayload<ReceiptGetResponse> answer, string pidBefore)
    {
        receiptFetchInProgress_ = false;
        if (user_ is not { } model) return;
        var applied = answer.Success && answer.Payload != null && IsStill(pidBefore, "receipt");
        // The purse has heard of its balances; newer ones may have come since.
        if (applied && answer.Purse != null) (answer.Payload!.Coins, answer.Payload.Cash, answer.Payload.xp) = (null, null, null);
        if (applied) Apply(answer.Payload!, model);
        Log.Tell(onReceiptFetch_, !applied);
    }

    private void Apply(ReceiptGetResponse receipt, UserModel model)
    {
        // Only what the receipt says: a key that it leaves out is no reason to empty a wallet.
        if (receipt.Receipt != null) model.Receipt = receipt.Receipt;
        if (receipt.inbox_virals != null) model.UpdateInboxVirals(receipt.inbox_virals);
        if (receipt.gameServerMapping != null) model.UpdateLiveServers(receipt.gameServerMapping);
        if (receipt.liveServerAddress.Length > 0) model.GlobalAddress = receipt.liveServerAddress;
        if (receipt.duzuBets.Count > 0) model.BetConfigs = receipt.duzuBets;
        if (receipt.popupDataV2 != null) model.SetPopupDataV2(receipt.popupDataV2);
        if (receipt.popupData != null) model.SetPopupData(receipt.popupData);
        if (receipt.avatarId is { } avatar) model.SetSnAvatarId(avatar);
        if (receipt.xp is { } xp) model.Xp = xp;
        if (receipt.profileMeta != null) model.ProfileMeta = receipt.profileMeta;
        if (receipt.piggy_wallet > 0) model.SetPiggyWallet(receipt.piggy_wallet);
        if (receipt.jailingData != null) model.JailingData = receipt.jailingData;

        LoginSteps.Receipt.Run(receipt);
        model.Flush();
        Log.Tell(OnUserReceiptGetResponse, receipt);
    }

    internal void TakeBalances(ReceiptGetResponse receipt)
    {
        if (receipt.Coins == null && receipt.Cash == null) return;
        if (GameController.Instance.IsJoiningRoom() && receipt.Coins is { } told && told != user_?.Coins) TW.StatsController.CountV2("debug", 1, "player_chips", "mismatch", $"{told}", $"{user_?.Coins}");
        TW.StatsController.CountV2("debug", (int)Math.Min(receipt.Coins ?? 0, int.MaxValue), "cb_coins", user_?.Coins.ToString() ?? "", "receipt");
        UpdatePlayerEconomy(receipt.Coins ?? Unchanged, receipt.Cash ?? Unchanged);
    }
}
