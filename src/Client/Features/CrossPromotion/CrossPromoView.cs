namespace Duzu;

/// <summary>A card for each quest that leads out of this game: in a popup of their own, and in the settings.</summary>
public sealed class CrossPromoView : Component, ISettingsTab
{
    private const float BetweenLooks = 3;

    private static CrossPromoController Quests => CrossPromoController.Instance;

    private CellList CrossPromoFLayer => Object.GetComponentInChildren<CellList>(true)!;
    public bool IsThere => Quests.CrossPromoEnabled;

    protected override void OnCreated() => CrossPromoFLayer.Fill = OnFillCrossPromoItem;

    private static void OnFillCrossPromoItem(int index, SceneObject cell)
    {
        // As a session ends, the cards are there a little longer than their quests.
        if (index < Quests.QuestCount) cell.GetComponent<CrossPromoGameCard>()!.Init(Quests.Quests[index]);
    }

    protected override void OnEnabled()
    {
        Follow(Quests.OnXPromoDataUpdated, CheckAndRefreshCards);
        OnShown();
        this.KeepAsking(LookAgain, BetweenLooks, BetweenLooks);
    }

    /// <summary>Notes how many quests the player has seen: the lobby's red dot is only for new ones.</summary>
    internal void OnShown()
    {
        if (Quests.QuestCount > 0) DuzuCache.XPromoCountViewed = Quests.QuestCount;
        CheckAndRefreshCards();
    }

    protected override void OnDisabled()
    {
        CancelAll();
        OnHidden();
    }

    /// <summary>Notes that the player has looked at the quests on the cards.</summary>
    internal void OnHidden()
    {
        foreach (var card in Object.GetComponentsInChildren<CrossPromoGameCard>(true)) card.OnHidden();
    }

    /// <summary>Asks how the quests stand: the player may have come back from another game.</summary>
    protected override void OnFocused(bool focused)
    {
        if (focused && Quests.Quests.Any(quest => quest.QuestState is XPromoQuestState.STARTED or XPromoQuestState.LINKED)) Quests.fetchXPromoQuests();
    }

    private void CheckAndRefreshCards()
    {
        CrossPromoFLayer.Count = Quests.QuestCount;
        CrossPromoFLayer.Refresh();
    }

    /// <summary>Asks whether the player's account is connected by now, unless the popup with the cards is closed.</summary>
    private Task LookAgain() =>
        Quests.IsConnecting && Object.GetComponentInParent<PopupComponent>() is not { IsActive: false } ? Quests.Fetch() : Task.CompletedTask;
}
