namespace Duzu;

/// <summary>The server's word for what the player owns, fetched after games and purchases.</summary>
public sealed partial class UserController
{
    private bool receiptFetchInProgress_, isReceiptOwed_;

    public bool IsReceiptFetchInProgress() => receiptFetchInProgress_;

    /// <summary>Told at the end of every fetch whether it failed.</summary>
    private readonly News<bool> onReceiptFetch_ = new();

    public void AddReceiptFetchListener(Action<bool> listener) => onReceiptFetch_.Add(listener);
    public void RemoveReceiptFetchListener(Action<bool> listener) => onReceiptFetch_.Remove(listener);

    /// <summary>Told when the server doesn't know the player, or has signed this device out.</summary>
    public News BecameUnknown { get; } = new();
    /// <summary>Told when the player has seen a price that holds no more: only a new login brings all prices.</summary>
    public News SawOldPrice { get; } = new();

    internal void TellAnew()
    {
        LanguageTold = null;
        SawOldPrice.Tell();
    }

    /// <summary>Told when the bets, or what they win, are no longer those that the player sees.</summary>
    public News BetsChanged { get; } = new();

    /// <summary>The coins when the last receipt was asked for, for statistics.</summary>
    public long CoinsBeforeReceipt { get; private set; }

    /// <summary>How many answers may have changed what the player has.</summary>
    internal int ChangeCount { get; set; }
    /// <summary>How often receipts have told what the player has.</summary>
    internal int ReceiptCount { get; private set; }

    /// <summary>
    /// Whether other answers have changed something since the question was sent, which this answer may lack: then the question is put again.
    /// </summary>
    internal bool IsOutdated<T>(ResponsePayload<T> answer, int changesBefore) where T : class =>
        answer.Success && ChangeCount - (answer.Grant == null ? 0 : 1) > changesBefore;

    /// <param name="fromLobby">Whether a game has just ended.</param>
    public void FetchPlayerReceipt(bool fromLobby)
    {
        if (CanFetchReceipt) Log.Watch(isReceiptOwed_ ? GetReceipt(fromLobby) : InsistOnReceipt(fromLobby));
    }

    private bool CanFetchReceipt => !receiptFetchInProgress_ && user_ != null && !SessionController.Instance.OnlineLoginInProgress;

    /// <summary>Asks for the receipt until there is one, or until another receipt has come. Listeners are told of each failure, too.</summary>
    private async Task InsistOnReceipt(bool fromLobby)
    {
        var told = ReceiptCount;
        isReceiptOwed_ = true;
        try
        {
            await Server.Insist(() => CanFetchReceipt && told == ReceiptCount ? GetReceipt(fromLobby)
                : Task.FromResult(new ResponsePayload<ReceiptGetResponse>()));
        }
        finally { isReceiptOwed_ = false; }
    }

    private async Task<ResponsePayload<ReceiptGetResponse>> GetReceipt(bool fromLobby)
    {
        var (model, changesBefore) = (user_!, ChangeCount);
        receiptFetchInProgress_ = true;
        model.Receipt = "";
        var form = new Dictionary<string, string>();
        if (fromLobby) form["source"] = "game_end";
        LoginSteps.ReceiptParams.Run(form);
        CoinsBeforeReceipt = model.Coins;
        ResponsePayload<ReceiptGetResponse> answer;
        try { answer = await Server.Call<ReceiptGetResponse>("/receipt/get", form); }
        finally { receiptFetchInProgress_ = false; }
        if (IsOutdated(answer, changesBefore) && CanFetchReceipt) return await GetReceipt(fromLobby);
        OnReceiptGetComplete(answer, model.Pid);
        return answer;
    }

    private void OnReceiptGetComplete(ResponsePayload<ReceiptGetResponse> answer, string pidBefore)
    {
        if (user_ is not { } model) return;
        var applied = answer.Success && answer.Payload != null && IsStill(pidBefore, "receipt");
        if (applied) Apply(answer.Payload!, model);
        if (answer.IsPlayerUnknown || answer.ErrorMessage == Refusals.SignedOut) BecameUnknown.Tell();
        onReceiptFetch_.Tell(!applied);
    }

    private void Apply(ReceiptGetResponse receipt, UserModel model)
    {
        var coins = receipt.Coins ?? model.Coins;
        TW.StatsController.CountV2("debug", (int)Math.Min(coins, int.MaxValue), "cb_coins", $"{CoinsBeforeReceipt}", "receipt");
        // Only what the receipt says: a key that it leaves out is no reason to empty a wallet. Balances have reached the purse already.
        if (receipt.liveServerAddress is { Length: > 0 } address) model.GlobalAddress = address;
        if (receipt.popupDataV2 != null) model.SetPopupDataV2(receipt.popupDataV2);
        if (receipt.popupData != null) model.SetPopupData(receipt.popupData);
        if (receipt.avatarId is { } avatar) model.SetSnAvatarId(avatar);
        if (receipt.profileMeta != null) model.ProfileMeta = receipt.profileMeta;
        if (receipt.piggy_wallet is > 0 and var wallet) model.SetPiggyWallet(wallet);
        if (receipt.jailingData != null) model.JailingData = receipt.jailingData;

        LoginSteps.Receipt.Run(receipt);
        ReceiptCount++;
        model.Flush();
        OnUserReceiptGetResponse.Tell(receipt);
    }

    private void TellBets(StringBetConfigDictionary before)
    {
        if (Records.Write(before) != Records.Write(user_!.BetConfigs)) BetsChanged.Tell();
    }

    /// <summary>Updates the player with what every receipt has, whichever answer carries it.</summary>
    internal void Take(GenericReceiptGetResponse receipt)
    {
        if (user_ is not { } model) return;
        if (receipt.Receipt is { Length: > 0 } text) model.Receipt = text;
        // The same bets stay: whoever shows them needn't do so again.
        if (receipt.duzuBets is { newBets.Count: > 0 } bets && BetConfiguration.Of(bets) is var told
            && Records.Write(told) != Records.Write(model.BetConfigs))
        {
            model.BetConfigs = told;
            BetsChanged.Tell();
        }
        if (receipt is ReceiptGetResponse { gameServerMapping: { } servers }) model.UpdateLiveServers(servers);
    }
}
