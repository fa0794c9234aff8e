namespace Duzu;

/// <summary>The gifts that this table offers, with their prices.</summary>
public sealed class GiftPopup : Component
{
    [Bound] private Grid Menu = null!;
    [Bound] private GiftCard Template = null!;
    [Bound] private Toggle SendToAll = null!;

    private readonly List<GiftCard> cards_ = [];
    private List<GiftPriceInfo>? gifts_;
    private string toPid_ = "";
    /// <summary>The gift that the player has sent, until the table lets it be seen.</summary>
    private SendGiftActionPacketParams? given_;

    private static Game? Game => GameController.Instance.Game;
    private bool SendAll => SendToAll.IsOn;

    public bool IsOpen => toPid_.Length > 0;
    /// <summary>The number of rows in which all that is offered finds room.</summary>
    public int Rows { set => Menu.Columns = Math.Max(1, (Menu.Object.Children.Count(entry => entry.ActiveSelf) + value - 1) / value); }

    protected override void OnCreated()
    {
        SendToAll.Changed += ToggleSendAll;
        Follow(GameController.Instance.Processed, Hear);
    }

    /// <summary>Tells the player when a gift was lost with the line: after the reconnection nobody whom it was for has it on their picture.</summary>
    private void Hear(InGamePacket news)
    {
        if (IsOpen) FollowPlayers();
        if (given_ is not { } gift) return;
        if (news is ReconnectAckPacket || news is RoomPlayerGiftPacket { FromUserId: var giver } && Friends.IsSelfPid(giver)) given_ = null;
        if (news is ReconnectAckPacket && Game is { IsGameOver: false } game
            && !game.SeatedPlayers.Any(player => (gift.GA || player.Pid == gift.GU) && player.LastRecievedGift == gift.RD))
            Toast.Show("GIFT_LOST");
    }

    /// <summary>Follows who leaves or comes home while the gifts are open. Who is home gets nothing more: their gifts close.</summary>
    private void FollowPlayers()
    {
        if (Game is not { } game) return;
        // Of a receiver who has left the player reads when they choose a gift.
        if (game.IsInGame(toPid_) && !game.GiftReceivers.Any(player => player.Pid == toPid_)) Close();
        else SetSendAll();
    }

    /// <summary>Opens the gifts for a player; a second press on the same player closes them.</summary>
    public void Init(List<GiftPriceInfo> gifts, string toPid)
    {
        toPid_ = toPid == toPid_ || !Game!.GiftReceivers.Any(player => player.Pid == toPid) ? "" : toPid;
        // Shown first: what was never shown isn't made yet.
        Object.SetActive(IsOpen);
        if (!IsOpen) return;
        if (gifts_ != gifts)
        {
            Reset();
            Fill(gifts_ = gifts);
        }
        SendToAll.SetSilently(false);
        SetSendAll();
    }

    public void Close() => toPid_ = "";

    // What is bought or spent meanwhile changes what the player can give.
    protected override void OnEnabled() => Follow(UserController.Instance.EconomyUpdated, UpdateCurrency);

    private void UpdateCurrency(EconomyUpdateEventArgs change)
    {
        foreach (var card in cards_) card.SetColorPriceText();
    }

    private void Reset()
    {
        foreach (var card in cards_) card.Object.Destroy();
        cards_.Clear();
    }

    private void Fill(List<GiftPriceInfo> gifts)
    {
        foreach (var gift in gifts.Where(gift => ConfigurationController.Instance.GiftConfiguration.GiftList.ContainsKey(gift.GiftId)))
        {
            var card = Views.Copy(Template, Menu.Object);
            card.SetCardData(gift);
            card.GetComponent<Button>()!.Clicked += () => SendGift(card);
            cards_.Add(card);
        }
        SendToAll.Object.MoveToFront();
    }

    private void ToggleSendAll(bool sendAll)
    {
        TW.StatsController.CountV2("button", 1, "send_to_all", sendAll ? "check" : "uncheck", "", "", Game?.InstanceId ?? "");
        SetSendAll();
    }

    private void SetSendAll()
    {
        SendToAll.Object.SetActive(Game!.GiftReceivers.Skip(1).Any());
        foreach (var card in cards_) card.OnToggleSendAll(SendAll);
    }

    /// <summary>Asks the server for a gift: it takes the money, and lets everybody see the gift.</summary>
    private void SendGift(GiftCard card)
    {
        if (!IsOpen || Game is not { } game) return;
        if (!game.SeatedPlayers.Any(player => player.Pid == toPid_))
        {
            Close();
            ActionShowGenericPopup.Create("ERROR_POPUP_TITLE", "PLAYER_LEFT_OOPS", primaryButtonText: "PRIVACY_OKAY").RunAction();
            return;
        }
        TW.StatsController.CountV2("button", 1, $"gift_{card.GiftId}", toPid_);
        if (!card.IsAffordable)
        {
            // The gifts stay open behind it.
            ActionShowInsufficientFundsPopup.Create(card.IsForCoins ? ItemTypes.Coins : ItemTypes.Cash, card.Cost, false, $"gift_{card.GiftId}").RunAction();
            return;
        }
        var gift = new SendGiftActionPacket(card.GiftId, SendAll, toPid_);
        if (!GameController.Instance.TrySendPacket(gift))
        {
            Toast.Show("LIVESERVER_CONNECTION_ISSUE_TEXT");
            return;
        }
        given_ = gift.MP;
        Close();
    }
}

public sealed class GiftCard : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private SceneObject CoinIco = null!, CashIcon = null!;
    [Bound] private Label Price = null!;

    private GiftPriceInfo giftPriceInfo_ = new();
    private bool sendAll_;

    private static Game? Game => GameController.Instance.Game;

    public string GiftId => giftPriceInfo_.GiftId;
    public bool IsForCoins => giftPriceInfo_.CostType == "coin";
    public long Cost => giftPriceInfo_.Cost * (sendAll_ ? Game!.GiftReceivers.Count() : 1);
    public bool IsAffordable => Game?.GetMyPlayer() is { } me && Cost <= (IsForCoins ? me.Coins : me.Cash);

    public void SetCardData(GiftPriceInfo gift)
    {
        giftPriceInfo_ = gift;
        ItemArt.Show(Icon, "gift", gift.GiftId);
        CoinIco.SetActive(IsForCoins);
        CashIcon.SetActive(!IsForCoins);
    }

    /// <param name="sendAll">Whether everybody else at the table gets one.</param>
    public void OnToggleSendAll(bool sendAll)
    {
        sendAll_ = sendAll;
        SetColorPriceText();
        SetPrice(Cost);
    }

    private void SetPrice(long amount) => Price.Text = Utils.GetShortNumber(amount);

    public void SetColorPriceText() => GetComponent<Looks>()!.Set("dear", !IsAffordable);
}
