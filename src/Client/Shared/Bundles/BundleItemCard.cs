namespace Duzu;

/// <summary>A card with one reward that is sold, given away or lent: its picture, and how much or what it is. A tap shows more of it.</summary>
public sealed class BundleItemCard : Component
{
    [Bound] private Picture RewardImage = null!, renticon = null!;
    [Bound] private Label RewardText = null!;
    [Bound(Optional = true)] private Label? Kind = null;
    private TokkaraPassReward? bundleItem;

    /// <summary>Whether the card says what it is; where there is little room the picture does.</summary>
    public bool ShowsNames { get; set; } = true;

    /// <summary>
    /// Called when the player has opened the reward's preview. Whoever sets this counts the preview for statistics, in place of the card.
    /// </summary>
    internal Action<TokkaraPassReward>? Previewed { get; set; }
    /// <summary>The place where the card stands, for the statistics of closer looks.</summary>
    internal string? Source { get; set; }

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += TryShowPreview;
    protected override void OnEnabled() => Follow(InventoryController.Instance.OnInventoryUpdate, Refresh);

    private void TryShowPreview()
    {
        if (RewardPreviewHandler.TryShowPreview(bundleItem!, Previewed == null ? null : new(), Source)) Previewed?.Invoke(bundleItem!);
    }

    private void Refresh()
    {
        if (bundleItem != null && !RewardImage.Object.ActiveSelf) initialise(bundleItem);
    }

    public void initialise(TokkaraPassReward reward)
    {
        bundleItem = reward;
        // Nothing else takes the place of a picture that is still on its way.
        var isOnItsWay = RewardAssets.IsOnItsWay(reward);
        RewardImage.Object.SetActive(!isOnItsWay);
        if (isOnItsWay) Utils.ShowSpinner(RewardImage.Object.Parent);
        else Utils.HideSpinner(RewardImage.Object.Parent, changeDisableState: false);
        var look = RewardRendererHelper.GetRenderValues(reward);
        RewardImage.Art = Heap(reward) ?? look.Art;
        ShowRentIcon(look.Mark);
        RewardRendererHelper.ShowKind(ShowsNames ? look : look with { Kind = "" }, Kind);
        var isOneChest = reward is { type: TokkaraPassReward.RewardType.chest, quantity: <= 1 };
        var token = isOneChest ? ChestToken(reward) : look.Text.Length == 0 ? look.Token : "";
        RewardText.Object.SetActive(token.Length == 0 || ShowsNames);
        RewardText.Wraps = ShowsNames && (token.Length > 0 || look.Token.Length > 0);
        if (token.Length == 0) RewardText.UpdateTextAndRefresh(ShowsNames ? look.Text : look.Number);
        else RewardText.UpdateTokenAndRefresh(token);
        GetComponent<Button>()!.Interactable = RewardPreviewHandler.HasPreview(reward);
    }

    private void ShowRentIcon(string mark)
    {
        renticon.Object.SetActive(mark.Length > 0);
        renticon.Art = mark;
    }

    /// <summary>"5,000 coins" or "Royal", for a line of text.</summary>
    public static string Describe(TokkaraPassReward reward)
    {
        var (look, text) = (RewardRendererHelper.GetRenderValues(reward), LanguageManager.Instance);
        return reward.IsMoney ? $"{look.Text}\u00a0<sprite name=\"{(reward.type == TokkaraPassReward.RewardType.coins ? "coin" : $"{reward.type}")}\">"
            : reward.type == TokkaraPassReward.RewardType.chest ? text.GetText(ChestToken(reward))
            : look.Text.Length == 0 ? text.GetText(look.Token)
            : $"{text.GetText(reward is { type: TokkaraPassReward.RewardType.fragments, assetId: null } ? "FRAGMENTS_TITLE" : look.Token)}"
                + $" {Label.Quote(look.Number)}";
    }

    private static string ChestToken(TokkaraPassReward chest) => $"CHEST_{chest.chestName}_TEXT_TOKEN";

    /// <summary>Reads all rewards of a list.</summary>
    public static List<TokkaraPassReward> Read(IEnumerable<JSONNode> items) => [.. items.SelectMany(TokkaraPassReward.DeserializeBulk)];

    /// <summary>Fills a row with a card for each reward.</summary>
    public static void Fill(BundleItemCard template, SceneObject row, IEnumerable<TokkaraPassReward> rewards)
    {
        foreach (var old in row.GetComponentsInChildren<BundleItemCard>(true).Where(card => card != template).ToArray()) old.Object.Destroy();
        foreach (var reward in rewards) Views.Copy(template, row).initialise(reward);
    }

    /// <summary>The picture of coins or cash, a higher heap for a higher amount; null for anything else.</summary>
    internal static string? Heap(TokkaraPassReward reward) => reward.type switch
    {
        TokkaraPassReward.RewardType.coins => reward.point switch
        {
            < 1000 => "Art/coin",
            < 3000 => "Art/coins-small",
            < 6000 => "Art/coins-medium",
            < 12000 => "Art/coins-large",
            _ => "Art/coins-huge",
        },
        TokkaraPassReward.RewardType.cash => reward.point switch
        {
            < 20 => "Art/cash",
            < 50 => "Art/cash-small",
            < 200 => "Art/cash-medium",
            _ => "Art/cash-large",
        },
        _ => null,
    };
}
