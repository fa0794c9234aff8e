using Vantor;

namespace Duzu;

/// <summary>Events that will begin stand among all events, with the time until then.</summary>
public static class Announcements
{
    /// <param name="name">Of the entry.</param>
    /// <param name="live">The event.</param>
    /// <param name="picture">Its own.</param>
    /// <param name="title">A text, as is the next.</param>
    /// <param name="info">How it's played.</param>
    public static LobbyEntry Of(string name, Func<BaseEventController> live, string picture, string title, string info) => new()
    {
        Name = name, Place = LobbyPlace.Hub, FeatureSprite = picture, TitleText = title, IsThere = () => live().IsAnnounced,
        Note = () => LanguageManager.Instance.GetText("START_TIMER_TOKEN", ("NUM", Utils.FormatOneTime(live().SecondsLeft))),
        OnCardClick = () => ActionShowGenericPopup.Create(title, info, primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction(),
    };
}
