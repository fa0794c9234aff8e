using System.Xml;
using System.Xml.Linq;

namespace Engine;

/// <summary>What is wrong in a view or style file, and where.</summary>
public sealed class ViewException(string file, int line, string message) : Exception($"{file}({line}): {message}")
{
    /// <summary>The message alone: whoever wrote the view needs no more.</summary>
    public override string ToString() => Message;
}

/// <summary>An element of a view or style file as it was read.</summary>
internal sealed class ViewNode
{
    public required string File;
    public required int Line;
    public required string Name;
    public readonly List<(string Name, string Value)> Attributes = [];
    public readonly List<ViewNode> Children = [];
    /// <summary>The element as it's written, for the parts of a view that aren't objects: clips.</summary>
    public XElement? Source;

    public string? this[string attribute]
    {
        get
        {
            foreach (var (name, value) in Attributes)
                if (name == attribute) return value;
            return null;
        }
    }

    public ViewException Error(string message) => new(File, Line, message);

    public static ViewNode Parse(string file, string text)
    {
        try
        {
            var settings = new XmlReaderSettings { DtdProcessing = DtdProcessing.Prohibit, XmlResolver = null };
            using var reader = XmlReader.Create(new StringReader(text), settings);
            return From(file, XDocument.Load(reader, LoadOptions.SetLineInfo).Root!);
        }
        catch (XmlException exception) { throw new ViewException(file, exception.LineNumber, exception.Message); }
    }

    private static ViewNode From(string file, XElement element)
    {
        var node = new ViewNode { File = file, Line = ((IXmlLineInfo)element).LineNumber, Name = element.Name.LocalName };
        if (node.Name is "clip" or "change")
        {
            node.Source = element;
            return node;
        }
        foreach (var attribute in element.Attributes()) node.Attributes.Add((attribute.Name.LocalName, attribute.Value));
        if (element.Nodes().OfType<XText>().Any(t => !string.IsNullOrWhiteSpace(t.Value))) node.Attributes.Add(("text", Text(element).Trim()));
        else foreach (var child in element.Elements()) node.Children.Add(From(file, child));
        return node;
    }

    /// <summary>Among text, elements are tags of the text: &lt;color value="#FF0000"&gt;, &lt;sprite name="coin"/&gt;.</summary>
    private static string Text(XElement element) => string.Concat(element.Nodes().Select(node => node switch
    {
        XText text => text.Value,
        XElement tag => $"<{tag.Name}{(tag.FirstAttribute is { } value ? "=" + value.Value : "")}>{Text(tag)}" + (tag.IsEmpty ? "" : $"</{tag.Name}>"),
        _ => "",
    }));

    /// <summary>The {names} that the attributes of this element and everything below it ask for.</summary>
    public HashSet<string> Parameters => parameters_ ??= Collect([]);
    private HashSet<string>? parameters_;

    private HashSet<string> Collect(HashSet<string> names)
    {
        foreach (var (_, value) in Attributes) ViewScope.Names(value, names);
        foreach (var child in Children) child.Collect(names);
        return names;
    }
}

/// <summary>The attributes of an element, as its style or included view sees them: {text}, {amount}.</summary>
internal sealed class ViewScope
{
    public static readonly ViewScope Empty = new();
    private readonly Dictionary<string, string> values_ = [];

    public void Set(string name, string value) => values_[name] = value;

    /// <summary>Fills values into a text; null when one of them is missing.</summary>
    public string? Fill(string value)
    {
        if (!value.Contains('{')) return value;
        var result = new System.Text.StringBuilder();
        var isMissing = false;
        for (var i = 0; i < value.Length;)
        {
            var end = value[i] == '{' ? value.IndexOf('}', i) : -1;
            if (end < 0) { result.Append(value[i++]); continue; }
            if (values_.TryGetValue(value[(i + 1)..end], out var found)) result.Append(found);
            else isMissing = true;
            i = end + 1;
        }
        return isMissing ? null : result.ToString();
    }

    /// <summary>
    /// Fills values into the text of an attribute; null when one is missing. Of several
    /// component classes, only those with a missing value are left out.
    /// </summary>
    public string? Fill(string attribute, string value) => attribute != "component" || !value.Contains('{') ? Fill(value)
        : string.Join(' ', value.Split(' ').Select(Fill).Where(word => word != null)) is { Length: > 0 } filled ? filled : null;

    public static void Names(string value, HashSet<string> names)
    {
        for (var i = value.IndexOf('{'); i >= 0; i = value.IndexOf('{', i + 1))
            if (value.IndexOf('}', i) is var end and > 0) names.Add(value[(i + 1)..end]);
    }
}
