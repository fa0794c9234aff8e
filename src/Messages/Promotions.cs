namespace Duzu;

/// <summary>Something that players are told of: a view, and what stands in it.</summary>
public sealed class PromoData
{
    /// <summary>The promotion's id: by it the server is told who has seen it often enough.</summary>
    public string id = "";
    /// <summary>The view of the client's that shows the promotion: "PromoPopup".</summary>
    public string view = "PromoPopup";
    /// <summary>The tokens of the promotion's texts.</summary>
    public string title = "", message = "", button_text = "";
    /// <summary>The promotion's picture, such as "Art/friends"; empty for none.</summary>
    public string image = "";
    /// <summary>A picture that the server brings: a bundle of that name. The promotion waits for it.</summary>
    public string image_url = "";
    /// <summary>The name of the promotion's popup in statistics.</summary>
    public string popup_name = "";
    /// <summary>Where the button leads: "/store/coins" in the game, or a page.</summary>
    public string url = "";
    /// <summary>
    /// What the button does: <see cref="OpenScreen"/> goes to the place in the game that <see cref="url"/> names, <see cref="ChooseLanguage"/> opens
    /// the choice of languages.
    /// </summary>
    public int action;
    public const int ChooseLanguage = 4, OpenScreen = 5;
    /// <summary>What has to be on sale while the promotion is there: "coins".</summary>
    public string sale = "";
    /// <summary>How often the promotion is shown in all; 0 for no limit.</summary>
    public int showCount;
    /// <summary>How often the promotion is shown on a day, each time in another visit to the lobby; 0 for once, as offers do.</summary>
    public int showCountPerDay;
    /// <summary>The power-up that the promotion is about, by its number, or "reroll". Players who have used it aren't told.</summary>
    public string powerup = "";
    // What other servers say of one
    /// <summary>The id under which the promotion's appearances are counted; without an id they aren't counted.</summary>
    public string uniqueId = "";
    public string name = "";
    /// <summary><see cref="TextAlone"/> or <see cref="Picture"/>; 0 for ours, which a view of the client shows.</summary>
    public int type;
    public const int TextAlone = 1, Picture = 2;
    /// <summary>Whether the promotion can be declined, closed by a cross, or by the back key.</summary>
    public bool cancel, showCross, backButton;

    /// <summary>Conditions for the player at the moment, such as { "WalletRange": { "max": 600 } }.</summary>
    public JSONNode clientConditions = JSONNode.None;
}
