namespace Duzu;

public sealed class ExampleController : AbstractController<ExampleController>
{
    public ExampleInfo Info { get; set; } = new();
}

public static partial class LoginSteps
{
    public static readonly bool ExampleInfo = Told<ExampleInfo>("exampleInfo", info => ExampleController.Instance.Info = info);
}

public static partial class LobbyEntries
{
    public static readonly LobbyEntry Example = new()
    {
        Name = "example", Place = LobbyPlace.Event, Picture = "Art/gift", Token = "EXAMPLE_TITLE", Colour = "teal",
        Badge = () => ExampleController.Instance.Info.isCollected ? 0 : 1,
        Open = () => ActionShowPopup.Create(POPUPS.EXAMPLE_POPUP).RunAction(),
    };
}
