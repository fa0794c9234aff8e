namespace Duzu;

/// <summary>Where the table's buttons stand.</summary>
public enum TableButtons { Corners, Swapped, Strip, Bar }

// Some players have the buttons at the foot of the table, where thumbs are.
public sealed partial class InGameHudComponent
{
    private const float Edge = 32, BesideButton = 168, Gap = 12;

    [Bound] private Frame CoinPanel = null!;
    [Bound] private Shape bottomHUDBG = null!;
    [Bound] private BottomMenuComponent bottomMenuLayerRef = null!;
    /// <summary>Marks on the coins and the cash: they can be bought during the game.</summary>
    [Bound] private SceneObject CoinLeftLayer = null!, CashLayer = null!;

    public TableButtons Buttons { get; private set; }

    private static TableButtons Chosen
    {
        get
        {
            static bool IsOn(string experiment) => ExperimentController.Variant(experiment) == 2;
            return IsOn(ExperimentNames.DUZU_GAME_SCENE_POLISH_EXPERIMENT) ? TableButtons.Bar
                : IsOn(ExperimentNames.DUZU_BANNER_HUD_SWITCH_BOTTOM) ? TableButtons.Strip
                : IsOn(ExperimentNames.DUZU_BANNER_HUD_SWITCH) ? TableButtons.Swapped : TableButtons.Corners;
        }
    }

    /// <param name="isBroad">Whether the window is broad. There most buttons stand in the corners, whatever the experiments say.</param>
    public void CheckForBottomExperiment(bool isBroad)
    {
        var buttons = isBroad && Chosen != TableButtons.Swapped ? TableButtons.Corners : Chosen;
        var areAtFoot = buttons is TableButtons.Strip or TableButtons.Bar;
        if (isBroad) Put(CoinPanel, OnlineLayer, 1, BesideButton + CashLeftLayer.Frame.Width + Gap);
        else Put(CoinPanel, OnlineLayer, 0, areAtFoot ? Edge : BesideButton);
        if (buttons == Buttons) return;
        Buttons = buttons;
        BurgerMenu.CloseMenu();
        bottomMenuLayerRef.Object.SetActive(buttons == TableButtons.Strip);
        SoundButton.Object.SetActive(buttons != TableButtons.Bar);
        if (areAtFoot)
        {
            SetBtnsToBottom();
            MoveCashLayerToBottom();
        }
        else
        {
            var menuSide = buttons == TableButtons.Swapped ? 1 : 0;
            Put(BurgerMenu.Button, Layout.Head.Object, menuSide, Edge);
            Put(SoundButton.Frame, Layout.Head.Object, 1 - menuSide, Edge);
            Put(CashLeftLayer.Frame, OnlineLayer, 1, BesideButton);
        }
        RefreshValues();
    }

    private void SetBtnsToBottom()
    {
        if (Buttons == TableButtons.Bar) Put(BurgerMenu.Button, Layout.Advice.Object, 0, 0);
        else
        {
            Put(BurgerMenu.Button, bottomMenuLayerRef.parentRef.Object, 0, Gap);
            Put(SoundButton.Frame, bottomMenuLayerRef.parentRef.Object, 1, Gap);
        }
    }

    private void MoveCashLayerToBottom() => Put(CashLeftLayer.Frame, Layout.Advice.Object, Buttons == TableButtons.Bar ? 1 : 0, 0);

    /// <summary>Fits the line that says what to do into the room between the buttons.</summary>
    public void MakeRoomForHint()
    {
        var cash = CashLeftLayer.ActiveSelf ? CashLeftLayer.Frame.Width : 0;
        var (left, right) = Buttons switch
        {
            TableButtons.Strip => (cash + Gap, bottomMenuLayerRef.Width + Gap),
            TableButtons.Bar => (BurgerMenu.Button.Width + Gap, cash + Gap),
            _ => (0, 0),
        };
        HintLine.Frame.Stretch(left, right: right);
    }

    private static void Put(Frame part, SceneObject parent, float side, float inset)
    {
        part.Object.SetParent(parent, keepPlace: false);
        part.AnchorMin = part.AnchorMax = part.Pivot = new(side, .5f);
        part.AnchoredPosition = new(side == 0 ? inset : -inset, 0);
    }

    /// <summary>Gives the bar below the table a colour that goes with the board.</summary>
    public void UpdateBoardOpacity()
    {
        bottomHUDBG.Object.SetActive(Buttons == TableButtons.Bar);
        bottomHUDBG.Color = ViewValues.Color(BoardLoader.Instance.GetBoardOpacityColor());
    }

    public void UpdateCashOrCoinLayerInGame()
    {
        var packs = StoreController.Instance.GameIap;
        CashLayer.SetActive(packs.gemsPacksInfo.Count > 0);
        CoinLeftLayer.SetActive(packs.gemsPacksInfo.Count == 0 && packs.coinsPacksInfo.Count > 0);
    }

    /// <summary>Closes the open menus because the player has to act, but waits until no finger is on the screen.</summary>
    public void MakeWay()
    {
        BurgerMenu.MakeWay();
        bottomMenuLayerRef.MakeWay();
    }
}
