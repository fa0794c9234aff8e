using SkiaSharp;

namespace Duzu;

/// <summary>Removes a player: the host of a private table can do so before the game begins, people who share a device also during it.</summary>
public sealed class PlayerKickPopup : PopupBase, IPopupEnable
{
    private readonly record struct KickCardInfo(string Pid, string Name, int Index);

    [Bound] private PlayerKickCard[] PlayerCards = null!;
    [Bound] private Button RemoveButton = null!;
    private readonly List<KickCardInfo> cardInfo = [];
    private int selectedCard = -1;

    protected override void OnCreated()
    {
        for (var i = 0; i < PlayerCards.Length; i++)
        {
            var index = i;
            PlayerCards[i].Pressed += () => OnPlayerSelected(index);
        }
    }

    public void OnPopupEnable()
    {
        selectedCard = -1;
        RefreshCards();
    }

    public void RefreshCards()
    {
        var selected = selectedCard < 0 ? null : cardInfo[selectedCard].Pid;
        cardInfo.Clear();
        var games = GameController.Instance;
        for (var i = 0; i < PlayerCards.Length; i++)
        {
            // Who has finished can't be removed any more.
            if (games.Game?.GetPlayerByIndex((games.ShiftIndex + i) % PlayerCards.Length) is { } player && (player.IsActive() || !games.IsActive()))
                cardInfo.Add(new(player.Pid, player.Name, player.Index));
        }
        selectedCard = cardInfo.FindIndex(card => card.Pid == selected);
        Views.ShowEach(cardInfo, PlayerCards, (player, card) => card.SetCardInfo(player.Name, games.GetColorOfPlayer(player.Index, true)));
        MarkSelected();
    }

    private void OnPlayerSelected(int index)
    {
        SoundManager.Instance.PlayClickSound();
        selectedCard = index;
        MarkSelected();
    }

    private void MarkSelected()
    {
        for (var i = 0; i < PlayerCards.Length; i++) PlayerCards[i].MarkSelected(i == selectedCard);
        RemoveButton.Interactable = CanRemoveSelected;
    }

    /// <summary>Whether the chosen player can be removed. Nobody removes themselves: for that there is the way out.</summary>
    private bool CanRemoveSelected =>
        selectedCard >= 0 && (GameController.Instance.IsLocalModeGame() || cardInfo[selectedCard].Index != GameController.Instance.MyIndex);

    private void OnRemovePressed()
    {
        SoundManager.Instance.PlayClickSound();
        // They may have left meanwhile, and somebody else sit there.
        if (selectedCard >= 0 && GameController.Instance.IsPidSeatedInCurrentGame(cardInfo[selectedCard].Pid))
        {
            TW.StatsController.CountV2("button", 1, "localPlayerKick", cardInfo[selectedCard].Pid);
            GameController.Instance.SendPlayerKickPacket(cardInfo[selectedCard].Pid);
        }
        Hide();
    }
}

/// <summary>One player who can be removed.</summary>
public sealed class PlayerKickCard : Component
{
    [Bound] private Label PlayerName = null!;
    [Bound] private Picture PawnSprite = null!;
    public event Action? Pressed;

    protected override void OnCreated() => GetComponent<Toggle>()!.Changed += isOn => { if (isOn) Pressed?.Invoke(); };

    public void SetCardInfo(string name, SKColor colour)
    {
        PlayerName.Text = name;
        PawnSprite.Art = $"Art/pawn-{PawnSelectionController.ToName(colour)}";
    }

    public void MarkSelected(bool selected) => GetComponent<Toggle>()!.SetSilently(selected);
}
