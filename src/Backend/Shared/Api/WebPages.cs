using System.Net;
using Duzu.Backend.Tasks;

namespace Duzu.Backend.Api;

/// <summary>Pages that players read in a browser: a sentence, in the one of the game's languages that the browser asks for first.</summary>
[Service]
public sealed class WebPages(ServerTexts texts)
{
    /// <param name="request">The browser's request.</param>
    /// <param name="token">The name of the text.</param>
    /// <param name="link">Where the page leads by itself and, should that fail, by a press on the text.</param>
    public IResult Show(HttpRequest request, string token, string? link = null)
    {
        var language = LanguageOf(request);
        var (text, address) = (WebUtility.HtmlEncode(texts.Find(token, language)), WebUtility.HtmlEncode(link));
        var direction = LanguageTable.RunsLeft(language) ? "rtl" : "ltr";
        return Results.Content($$"""
            <!doctype html><html lang="{{LanguageTable.GetLangISOCode(language)}}" dir="{{direction}}"><meta charset="utf-8">
            <meta name="viewport" content="width=device-width"><title>Duzu</title>
            <style>body{font:600 22px sans-serif;background:#3B2552;color:#FFF3DC;display:grid;place-items:center;text-align:center;height:100vh;margin:0 24px}
            a{background:#FF9236;color:#3B1D12;padding:20px 44px;border-radius:32px;text-decoration:none}</style>
            {{(link == null ? text : $"""<meta http-equiv="refresh" content="0;url={address}"><a href="{address}">{text}</a>""")}}</html>
            """, "text/html; charset=utf-8");
    }

    private static Languages LanguageOf(HttpRequest request) => (
        from asked in request.GetTypedHeaders().AcceptLanguage.OrderByDescending(asked => asked.Quality ?? 1)
        from code in new[] { $"{asked.Value}", $"{asked.Value}".Split('-')[0] }
        from language in LanguageTable.All
        where LanguageTable.GetLangISOCode(language).Equals(code, StringComparison.OrdinalIgnoreCase)
        select language).FirstOrDefault(Languages.ENGLISH);
}
