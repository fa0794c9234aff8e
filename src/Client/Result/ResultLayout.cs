namespace Duzu;

/// <summary>In a broad window the winner stands at the left above the buttons, and the places stand at the right.</summary>
public sealed class ResultLayout : Component
{
    private const float SideWidth = 940, AroundPanel = 116, AroundMain = 360, LeastStage = .48f, WidestPanel = .88f, Spacing = 28;

    [Bound] private SceneObject Main = null!, Side = null!;
    [Bound] private Frame Choice = null!;
    private Frame stage_ = null!, winners_ = null!;

    protected override void OnCreated() => (stage_, winners_) = (Object.FindDeep("Stage")!.Frame, Object.FindDeep("Winners")!.Frame);

    protected override void OnFrame()
    {
        // The winner's picture makes room for the rest.
        var rest = Main.Children.Where(part => part.ActiveSelf && part != stage_.Object && part.Name != "Gap").Sum(part => part.Frame.Height + Spacing);
        var isBroad = PopupLayer.IsBroad(Frame.Size);
        var scale = Math.Clamp(Math.Min((Main.Frame.Height - AroundMain - rest) / winners_.Height, Main.Frame.Width / winners_.Width), LeastStage, 1);
        (stage_.Height, winners_.Scale) = (winners_.Height * scale, new(scale));
        var panel = GetComponent<PopupComponent>()!.Content!;
        panel.Frame.Scale = new(isBroad ? Math.Min(WidestPanel, (Frame.Height - AroundPanel) / panel.Frame.Height) : 1);
        var place = isBroad ? Side : Main;
        if (panel.Parent == place) return;
        panel.SetParent(place, false);
        // After the winner's picture.
        if (!isBroad) panel.SiblingIndex = 1;
        panel.Frame.Width = isBroad ? 1000 : 1184;
        foreach (var name in new[] { "RecoverCoinOuter", "Cards" }) Object.FindDeep(name)!.Frame.Width = isBroad ? 860 : 1184;
        Main.Frame.Stretch(right: isBroad ? SideWidth : 0);
        Choice.Width = isBroad ? 860 : 1184;
        Choice.AnchoredPosition = new(isBroad ? -SideWidth / 2 : 0, 60);
        Object.FindDeep("CoinsLayer")!.Frame.AnchoredPosition = new(isBroad ? -170 : 402, -48);
        Object.FindDeep("CameraBtn")!.Frame.AnchoredPosition = new(isBroad ? -850 : -540, -40);
        // The house says it too, and the others have room for their words only.
        Choice.Object.FindDeep("LobbyBtn")!.FindDeep("Label")!.SetActive(!isBroad);
        foreach (var name in new[] { "OkayBtn", "NextBtn", "RematchBtn" }) Choice.Object.FindDeep(name)?.FindDeep("Icon")!.SetActive(!isBroad);
    }
}
