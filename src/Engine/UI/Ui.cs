using System.Numerics;

namespace Vantry.Engine;

/// <summary>What a text is for; it gives the text its size and colour.</summary>
public enum Role : byte
{
    Body,
    /// <summary>Second to the body, in softer ink.</summary>
    Soft,
    Heading,
    Note,
    Tiny,
    /// <summary>White with an outline, for what stands on colour or on the map.</summary>
    Label
}

/// <summary>Builds the interface: <c>Ui.Row(Ui.Text("…", Role.Heading).As(out m_Title), Ui.Spacer(), Ui.Button("…", Theme.Go))</c>.</summary>
public static class Ui
{
    public static UINode Box(float width = 0, float height = 0, params ReadOnlySpan<UINode> children) =>
        Fill(new UINode("Box", width, height), children);

    /// <summary>Children above each other, each placed by its own anchors.</summary>
    public static UINode Stack(params ReadOnlySpan<UINode> children) => Fill(new UINode("Stack"), children);

    public static LinearBox Row(params ReadOnlySpan<UINode> children) => Fill(new LinearBox(true) { Name = "Row", Gap = 12 }, children);

    public static LinearBox Column(params ReadOnlySpan<UINode> children) =>
        Fill(new LinearBox(false) { Name = "Column", Gap = 12, Cross = Align.Stretch }, children);

    public static GridBox Grid(float cellWidth, float cellHeight, params ReadOnlySpan<UINode> children) =>
        Fill(new GridBox { Name = "Grid", Gap = 12, Cell = new Vector2(cellWidth, cellHeight) }, children);

    /// <summary>A row of tabs that share the width; the first is chosen.</summary>
    public static LinearBox Tabs(Action<int> chosen, params ReadOnlySpan<string> names)
    {
        var row = Row().Sized(0, 64);
        row.Gap = 8;
        var group = new ToggleGroup();
        for (int i = 0; i < names.Length; i++)
        {
            int index = i;
            var tab = row.Add(new Tab(names[i]) { Group = group, Grow = 1, Preferred = new Vector2(1, 58) });
            if (i == 0)
            {
                tab.SetSilently(true);
            }
            tab.Changed += isOn =>
            {
                if (isOn)
                {
                    chosen(index);
                }
            };
        }
        return row;
    }

    /// <summary>Takes the room that is left over.</summary>
    public static UINode Spacer(float grow = 1) => new("Spacer") { Grow = grow };

    public static Text Text(string text = "", Role role = Role.Body, float align = 0) =>
        new(text) { Style = StyleOf(role) with { Align = align } };

    /// <summary>A text of several lines.</summary>
    public static Text Paragraph(string text = "", Role role = Role.Body, float align = 0) =>
        new(text) { Style = StyleOf(role) with { Align = align, Wraps = true } };

    public static Image Picture(string sprite, float size = 0) => Sized(new Image(Sprites.Get(sprite)), size);

    public static FaceButton Button(string text, SKColor color, Action? clicked = null, string icon = "")
    {
        var button = new FaceButton(text, color, icon == "" ? null : Sprites.Get(icon));
        if (clicked != null)
        {
            button.Clicked += clicked;
        }
        return button;
    }

    public static Surface Panel(bool hasSeam = true) => new("Panel", Surfaces.Panel, 36) { IsTarget = true, Variant = hasSeam ? 1 : 0 };

    public static Surface Card(bool isLit = false) => new("Card", Surfaces.Card) { Variant = isLit ? 1 : 0 };

    /// <summary>A card with a row of things in it.</summary>
    public static Surface CardRow(float height, params ReadOnlySpan<UINode> children)
    {
        var card = Card();
        card.Preferred = card.SizeDelta = new Vector2(0, height);
        var row = card.Add(Row(children));
        row.Padding = new Padding(16, 8);
        row.Stretch();
        return card;
    }

    /// <summary>A panel with its title on a ribbon and a button to close it. The content stands inside the frame.</summary>
    public static Window Window(string title, float width, float height, UINode content, Action? close = null) =>
        new(title, width, height, content, close);

    public static Bar Bar(SKColor color, float width = 260, float height = 24) => new Bar(color).Sized(width, height);

    public static ScrollView Scroll(params ReadOnlySpan<UINode> children)
    {
        var scroll = new ScrollView();
        Fill(scroll.Content, children);
        ((LinearBox)scroll.Content).Gap = 12;
        return scroll;
    }

    public static TextStyle StyleOf(Role role) => role switch
    {
        Role.Soft => new TextStyle(Theme.Note, Theme.InkSoft),
        Role.Heading => new TextStyle(Theme.Heading, Theme.Ink),
        Role.Note => new TextStyle(Theme.Note, Theme.Ink),
        Role.Tiny => new TextStyle(Theme.Tiny, Theme.InkSoft),
        Role.Label => new TextStyle(Theme.Note, SKColors.White) { Outline = Theme.Ink, Align = 0.5f },
        _ => new TextStyle(Theme.Body, Theme.Ink)
    };

    /// <summary>Keeps the node in a field, under whose name it is found by guides and tests.</summary>
    public static T As<T>(this T node, out T field, [System.Runtime.CompilerServices.CallerArgumentExpression(nameof(field))] string name = "") where T : UINode
    {
        node.Name = name.Split(' ')[^1].Trim();
        field = node;
        return node;
    }

    public static T Named<T>(this T node, string name) where T : UINode
    {
        node.Name = name;
        return node;
    }

    /// <summary>Gives the node a size of its own; 0 leaves a side to its content or its layout.</summary>
    public static T Sized<T>(this T node, float width, float height = -1) where T : UINode
    {
        height = height < 0 ? width : height;
        if (width > 0 || height > 0)
        {
            node.Preferred = node.SizeDelta = new Vector2(width, height);
        }
        return node;
    }

    public static T Growing<T>(this T node, float grow = 1) where T : UINode
    {
        node.Grow = grow;
        return node;
    }

    /// <summary>Places the node at a point of its parent: (0, 0) lower left, (1, 1) upper right, with an offset from there.</summary>
    public static T At<T>(this T node, float anchorX, float anchorY, float x = 0, float y = 0) where T : UINode
    {
        node.IsFree = true;
        node.PlaceAtAnchor(anchorX, anchorY, x, y);
        return node;
    }

    /// <summary>Covers the parent, less a margin on each side.</summary>
    public static T Over<T>(this T node, float left = 0, float bottom = 0, float right = 0, float top = 0) where T : UINode
    {
        node.IsFree = true;
        node.Stretch(left, bottom, right, top);
        return node;
    }

    public static T With<T>(this T node, params ReadOnlySpan<UINode> children) where T : UINode => Fill(node, children);

    public static T Hidden<T>(this T node, bool isHidden = true) where T : UINode
    {
        node.ActiveSelf = !isHidden;
        return node;
    }

    private static T Fill<T>(T node, ReadOnlySpan<UINode> children) where T : UINode
    {
        foreach (var child in children)
        {
            node.Add(child);
        }
        return node;
    }
}
