/*
 * Holds the player's info and declares, as rows of one feature, how it arrives under "exampleInfo"
 * and how the lobby shows it. That key must match the one the backend writes at login.
 */
namespace Duzu;

public sealed class ExampleController : AbstractController<ExampleController>
{
    public ExampleInfo Info { get; set; } = new();
}

public sealed class ExampleFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new Told<ExampleInfo>("exampleInfo", info => ExampleController.Instance.Info = info),
        new LobbyEntry
        {
            Name = "example", Place = LobbyPlace.Event, FeatureSprite = "Art/gift", TitleText = "EXAMPLE_TITLE", Colour = "teal",
            Badge = () => ExampleController.Instance.Info.isCollected ? 0 : 1,
            OnCardClick = () => ActionShowPopup.Create(POPUPS.EXAMPLE_POPUP).RunAction(),
        },
    ];
}
