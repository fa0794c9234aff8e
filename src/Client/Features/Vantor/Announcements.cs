using Vantor;

namespace Duzu;

/// <summary>Events that will begin stand among all events, with the time until then.</summary>
public static class Announcements
{
    /// <param name="name">Of the entry.</param>
    /// <param name="picture">The event's.</param>
    /// <param name="title">A text, as is the next.</param>
    /// <param name="info">How it's played.</param>
    public static LobbyEntry Of<T>(string name, string picture, string title, string info) where T : BaseEventController
    {
        static T Event() => VantorController.Instance.Get<T>();
        return new()
        {
            Name = name, Place = LobbyPlace.Hub, Picture = picture, Token = title, IsThere = () => Event().IsAnnounced,
            Note = () => LanguageManager.Instance.GetText("START_TIMER_TOKEN", new Dictionary<string, string> { ["NUM"] = Utils.FormatOneTime(Event().SecondsLeft) }),
            Open = () => ActionShowGenericPopup.Create(title, info, primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction(),
        };
    }
}
