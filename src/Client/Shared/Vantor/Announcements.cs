using Vantor;

namespace Duzu;

/// <summary>The lobby's entries of events that will begin: they stand among all events, with the time until then.</summary>
public static class Announcements
{
    /// <param name="name">The entry's name.</param>
    /// <param name="live">The event.</param>
    /// <param name="picture">The entry's own picture.</param>
    /// <param name="title">The name of a text.</param>
    /// <param name="info">The name of a text that says how it's played.</param>
    public static LobbyEntry Of(string name, Func<BaseEventController> live, string picture, string title, string info) => new()
    {
        Name = name, Place = LobbyPlace.Hub, FeatureSprite = picture, TitleText = title, IsThere = () => live().IsAnnounced,
        Note = () => LanguageManager.Instance.GetText("START_TIMER_TOKEN", ("NUM", Utils.FormatOneTime(live().SecondsLeft))),
        OnCardClick = () => ActionShowGenericPopup.Create(title, info, primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction(),
    };
}
