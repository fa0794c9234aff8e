/*
 * Keeps the player's info on the client, sets it at login and offers a lobby entry that opens the
 * popup. Its badge reads the controller on each call, and shows 1 until the prize is collected.
 */
namespace Duzu;

public sealed class ExampleController : AbstractController<ExampleController>
{
    public ExampleInfo Info { get; set; } = new();
}

public sealed partial class UserGetResponseData
{
    public ExampleInfo? exampleInfo;
}

public static partial class LoginSteps
{
    /// <summary>
    /// An answer without this info gives a fresh one, so Info isn't null afterwards.
    /// </summary>
    public static readonly bool ExampleInfo = Login.Add(answer => ExampleController.Instance.Info = answer.user.exampleInfo ?? new());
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
