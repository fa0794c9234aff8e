namespace Duzu;

/// <summary>The gifts that this table offers, with their prices.</summary>
public sealed class GiftPopup : Component
{
    [Bound] private Grid Shelf = null!;
    [Bound] private GiftCard Card = null!;
    [Bound] private Toggle Everybody = null!;

    private readonly List<GiftCard> cards_ = [];
    private List<GiftPriceInfo>? giftPriceInfo_;
    private string toPid_ = "";

    public bool IsOpen => toPid_.Length > 0;
    public int Columns { set => Shelf.Columns = value; }

    protected override void OnCreated() => Everybody.Changed += _ => SetColorPriceText();

    /// <summary>A second press on the same player closes it.</summary>
    public void Open(string toPid)
    {
        if (GameController.Instance.Game is not { } game) return;
        toPid_ = toPid == toPid_ ? "" : toPid;
        // Shown first: what was never shown isn't made yet.
        Object.SetActive(IsOpen);
        if (!IsOpen) return;
        if (giftPriceInfo_ != game.GiftPriceList) Fill(game.GiftPriceList);
        Everybody.SetSilently(false);
        Everybody.Object.SetActive(game.SeatedPlayers.Count() > 2);
        SetColorPriceText();
    }

    public void Close() => toPid_ = "";

    // What is bought or spent meanwhile changes what the player can give.
    protected override void OnEnabled() => UserController.Instance.AddEconomyUpdateListener(OnPurseChanged);
    protected override void OnDisabled() => UserController.NullableInstance?.RemoveEconomyUpdateListener(OnPurseChanged);
    private void OnPurseChanged(EconomyUpdateEventArgs change) => SetColorPriceText();

    private void Fill(List<GiftPriceInfo> prices)
    {
        foreach (var card in cards_) card.Object.Destroy();
        cards_.Clear();
        foreach (var price in (giftPriceInfo_ = prices).Where(price => ConfigurationController.Instance.GiftConfiguration.GiftList.ContainsKey(price.GiftId)))
        {
            var card = Views.Copy(Card, Shelf.Object);
            card.Gift = price;
            card.GetComponent<Button>()!.Clicked += () => Give(card);
            cards_.Add(card);
        }
        Everybody.Object.MoveToFront();
    }

    private int Receivers => Everybody.IsOn ? GameController.Instance.Game!.SeatedPlayers.Count() - 1 : 1;

    private void SetColorPriceText()
    {
        if (GameController.Instance.Game?.GetMyPlayer() is not { } me) return;
        foreach (var card in cards_) card.SetColorPriceText(Receivers, me);
    }

    /// <summary>The server takes the money, and lets everybody see the gift.</summary>
    private void Give(GiftCard card)
    {
        if (!IsOpen || GameController.Instance.Game?.GetMyPlayer() is not { } me) return;
        TW.StatsController.CountV2("button", 1, "gift", card.Gift.GiftId, Everybody.IsOn ? "all" : "one");
        if (!card.IsFor(Receivers, me))
        {
            // The gifts stay open behind it.
            ActionShowInsufficientFundsPopup.Create(card.IsForCoins ? ItemTypes.Coins : ItemTypes.Cash, card.CostOf(Receivers), false, $"gift_{card.Gift.GiftId}").RunAction();
            return;
        }
        if (!GameController.Instance.Game.SeatedPlayers.Any(player => player.Pid == toPid_))
        {
            Open(toPid_);
            ActionShowGenericPopup.Create("ERROR_POPUP_TITLE", "PLAYER_LEFT_OOPS", primaryButtonText: "PRIVACY_OKAY").RunAction();
            return;
        }
        GameController.Instance.SendPacket(new SendGiftActionPacket(card.Gift.GiftId, Everybody.IsOn, toPid_), -1);
        Close();
    }
}

public sealed class GiftCard : Component
{
    [Bound] private Picture Icon = null!, CoinIco = null!;
    [Bound] private Label CoinText = null!;

    public GiftPriceInfo Gift
    {
        get;
        set
        {
            field = value;
            ItemArt.Show(Icon, "gift", value.GiftId);
            CoinIco.Art = IsForCoins ? "Art/coin" : "Art/cash";
        }
    } = new();

    public bool IsForCoins => Gift.CostType == "coin";
    public long CostOf(int gifts) => Gift.Cost * gifts;
    /// <summary>The player can pay for it.</summary>
    public bool IsFor(int gifts, GamePlayer me) => CostOf(gifts) <= (IsForCoins ? me.Coins : me.Cash);

    public void SetColorPriceText(int gifts, GamePlayer me)
    {
        CoinText.Text = Utils.GetLocaleNumber(CostOf(gifts));
        GetComponent<Looks>()!.Set("dear", !IsFor(gifts, me));
    }
}
