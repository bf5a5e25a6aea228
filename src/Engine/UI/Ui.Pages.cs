using System.Numerics;

namespace Vantry.Engine;

/// <summary>The player's progress towards a reward.</summary>
public enum RewardState : byte
{
    Locked,
    Open,

    /// <summary>Done, but the reward isn't claimed yet.</summary>
    Claimable,
    Claimed,
}

/// <summary>Parts of forms that show places.</summary>
public static partial class Ui
{
    /// <summary>The letters of the qualities, the lowest first.</summary>
    public static readonly string[] QualityLetters = ["C", "B", "A", "S", "SS"];

    /// <summary>The colour of the outlines of things that the player doesn't have yet.</summary>
    public static readonly SKColor UnknownColor = Theme.Mist.Darken(0.14f);

    /// <summary>A pill with a number or a few words beside a picture.</summary>
    public static Surface Pill(string picture, string text, float height = 48)
    {
        var label = Text(text, height > 44 ? Role.Body : Role.Note, 0.5f);
        float start = picture == "" ? 12 : height * 0.94f;
        var pill = new Surface("Pill", PageSurfaces.Pill).Sized(label.PreferredSize.X + start + 20, height);
        if (picture != "")
        {
            pill.Add(Picture(picture, height * 0.82f).AtAnchor(0, 0.5f, 7, 1));
        }

        return pill.With(label.Stretched(start, 0, 14));
    }

    /// <summary>A pill with an old and a new value beside a picture.</summary>
    public static Surface ValueChange(string picture, string before, string now, float height = 48)
    {
        var row = Row(Picture(picture, height * 0.82f), ValueChange(before, now, height > 44 ? Theme.BodySize : Theme.NoteSize));
        row.Padding = new Padding(7, 0, 20, 0);
        return new Surface("Pill", PageSurfaces.Pill).Sized(row.Measure(float.PositiveInfinity).X, height).With(row.Stretched());
    }

    public static LinearBox ValueChange(string before, string now, float size = Theme.BodySize) =>
        ValueChange(
            new Text(before) { Style = new TextStyle(size, Theme.InkSoft) },
            new Text(now) { Style = new TextStyle(size * 1.12f, Theme.Go.Darken(0.36f)) },
            size
        );

    public static LinearBox ValueChange(UINode before, UINode now, float size)
    {
        var row = Row(
            before,
            new Surface("Becomes", PageSurfaces.ChangeArrow, 4) { Color = Theme.Go }.Sized(size * 1.2f, size * 0.86f),
            now
        );
        row.Gap = size * 0.34f;
        return row;
    }

    /// <summary>The arrow of foldable content. Its <see cref="Surface.Variant"/> is 1 while the content is shown.</summary>
    public static Surface FoldArrow(bool isOpen, float size = 40) =>
        new Surface("Unfold", PageSurfaces.FoldArrow, 4) { Variant = isOpen ? 1 : 0 }.Sized(size);

    /// <summary>Fills an empty list with a figure, the reason why it is empty, and a button that helps.</summary>
    public static LinearBox EmptyState(UINode hero, string text, TextButton? remedy = null)
    {
        var column = Column(
            Box(0, hero.SizeDelta.Y + 24, Glow(hero.SizeDelta.Y * 1.5f).AtAnchor(0.5f, 0.5f), hero.AtAnchor(0.5f, 0, 0, 8)),
            Box(0, 84, BalancedText(text, 500).AtAnchor(0.5f, 0.5f))
        );
        column.Name = "Nothing";
        column.MainAlign = Align.Center;
        return remedy == null ? column : column.With(Box(0, 84, remedy.Sized(340, 76).AtAnchor(0.5f, 0.5f)));
    }

    /// <summary>A speech bubble with lines of even length.</summary>
    /// <param name="tail">0 points down to the left, 1 to the right, 2 straight down.</param>
    public static Surface SpeechBubble(string text, float width, float height, int tail = 0, Role role = Role.Note) =>
        new Surface("Speech", PageSurfaces.SpeechBubble, 34) { Variant = tail }
            .Sized(width, height)
            .With(BalancedText(text, width - 44, role).AtAnchor(0.5f, 0.5f, 0, 1));

    /// <summary>A centred text of a few lines that are about equally long, so that no word is alone on a line.</summary>
    public static Text BalancedText(string text, float width, Role role = Role.Body)
    {
        var paragraph = Paragraph(text, role, 0.5f);
        float height = paragraph.Measure(width).Y;
        float minWidth = width * 0.45f;
        bool isPartedAtPause = paragraph.IsPartedAtPauseWithin(width);
        while (width - minWidth > 6)
        {
            float middle = (width + minWidth) / 2;
            if (paragraph.Measure(middle).Y > height || isPartedAtPause && !paragraph.IsPartedAtPauseWithin(middle))
            {
                minWidth = middle;
            }
            else
            {
                width = middle;
            }
        }

        return paragraph.Sized(width + 2, height);
    }

    /// <summary>White words with an outline, for coloured surfaces and scenery.</summary>
    public static Text OutlinedText(string text, float size, SKColor edge) =>
        new(text)
        {
            Style = new TextStyle(size, SKColors.White) { Outline = edge, Align = 0.5f },
        };

    /// <summary>Gives words a dark plate, so that they can be read in front of a pale sky.</summary>
    public static T WithBackground<T>(this T text)
        where T : Text
    {
        text.Style = text.Style with { Background = Theme.Ink.Fade(0.62f) };
        return text;
    }

    /// <summary>Words on a ribbon like that of titles.</summary>
    public static Surface Ribbon(string text, float width, float size = 44) =>
        new Surface("Ribbon", Surfaces.Ribbon, 50) { Color = Theme.Title }
            .Sized(width, size * 1.75f)
            .With(OutlinedText(text, size, Theme.Title.Darken(0.55f)).Stretched(40, 8, 40));

    /// <summary>Pictures for what the player has, and pale ones for what is still to come.</summary>
    public static LinearBox Marks(string picture, int reached, int count, float size)
    {
        var row = Row();
        row.Gap = size * 0.06f;
        for (int i = 0; i < count; i++)
        {
            var mark = row.Add(Picture(picture, size));
            if (i >= reached)
            {
                mark.IsSilhouette = true;
                mark.Color = Theme.InkPale.Fade(0.55f);
            }
        }

        return row;
    }

    /// <summary>The letter of a quality, from 0 for C to 4 for SS.</summary>
    public static Badge QualityBadge(int quality, float height = 38) =>
        new Badge(QualityLetters[quality], Theme.Quality[quality]).Sized(height * 1.4f, height);

    /// <summary>A tick for things that are done, taken or chosen.</summary>
    public static Surface Tick(float size = 36) => new Surface("Check", Surfaces.Check, 4) { Variant = 1 }.Sized(size);

    public static Image Padlock(float size = 40) => Picture("Common/qrhd_ts_lock", size);

    /// <summary>A glow behind the main thing in a form.</summary>
    public static Surface Glow(float size, SKColor color = default) =>
        new Surface("Glow", PageSurfaces.Glow, 0) { Color = color == default ? Theme.Lamp.Lighten(0.5f) : color }.Sized(size);

    /// <summary>The plinth for the main thing in a form, in the colour of its quality.</summary>
    public static Surface Plinth(float width, int quality) =>
        new Surface("Plinth", PageSurfaces.Plinth, 20) { Color = Theme.Quality[quality] }.Sized(width, width * 0.38f);

    /// <summary>The main thing in a form on its plinth: <c>Ui.Hero(new ElfView(Species.Petalpip, ElfBody.Cute, 400), 3).StandingAt(375, 700)</c>.</summary>
    public static UINode Hero(UINode hero, int quality, float breadth = 0)
    {
        var size = hero.SizeDelta;
        breadth = breadth == 0 ? size.X * 0.8f : breadth;
        return Box(size.X, size.Y, Plinth(breadth, quality).AtAnchor(0.5f, 0, 0, -breadth * 0.18f), hero.AtAnchor(0.5f, 0));
    }

    /// <summary>Something that the player doesn't have yet: its pale outline with a lock on it.</summary>
    public static UINode Locked(string picture, float size) =>
        Box(
            size,
            size,
            new Image(Sprites.Get(picture)) { IsSilhouette = true, Color = UnknownColor }.Stretched(),
            Padlock(size * 0.4f).AtAnchor(1, 0, 2, -2)
        );

    /// <summary>A reward that is locked, still to be earned, ready with a glow behind it, or claimed.</summary>
    public static UINode RewardSlot(string picture, string count, int quality, float size, RewardState progress = RewardState.Open)
    {
        var slot = new Slot(picture == "" ? null : Sprites.Get(picture), quality, count)
        {
            Alpha = progress == RewardState.Claimed ? 0.55f : 1,
        };
        var gift = Box(size, size * 0.98f);
        if (progress == RewardState.Claimable)
        {
            gift.Add(Glow(size * 1.6f, Theme.Buy).AtAnchor(0.5f, 0.5f));
        }

        gift.Add(slot.Stretched());
        return progress switch
        {
            RewardState.Locked => gift.With(Padlock(size * 0.34f).AtAnchor(1, 1, 6, 8)),
            RewardState.Claimable => gift.With(new RedDot().AtAnchor(1, 1, 8, 8)),
            RewardState.Claimed => gift.With(Tick(MathF.Min(44, size * 0.4f)).AtAnchor(1, 1, 6, 6)),
            _ => gift,
        };
    }

    public static Surface Chest(RewardState progress, SKColor bands, float size) =>
        new Surface("Chest", PageSurfaces.Chest, 16)
        {
            Color = bands,
            Variant = progress switch
            {
                RewardState.Claimable => 1,
                RewardState.Claimed => 2,
                _ => 0,
            },
        }.Sized(size, size * 0.82f);

    /// <summary>Tabs at the upper edge of a sheet.</summary>
    public static LinearBox SheetTabs(int chosen, Action<int> changed, params ReadOnlySpan<(string Picture, string Text)> tabs)
    {
        var bookmarks = new Toggle[tabs.Length];
        for (int i = 0; i < tabs.Length; i++)
        {
            bookmarks[i] = new SheetTab(tabs[i].Picture, tabs[i].Text);
        }

        var row = ToggleRow(chosen, changed, bookmarks).Sized(tabs.Length * 158 - 8, 88);
        row.MainAlign = Align.Start;
        return row;
    }

    /// <summary>A row of toggles of which one is on.</summary>
    public static LinearBox ToggleRow(int chosen, Action<int> changed, params ReadOnlySpan<Toggle> toggles)
    {
        var row = Row(toggles);
        row.Gap = 8;
        row.MainAlign = Align.Center;
        var group = new ToggleGroup();
        for (int i = 0; i < toggles.Length; i++)
        {
            int index = i;
            toggles[i].Group = group;
            toggles[i].SetSilently(i == chosen);
            toggles[i].Changed += isOn =>
            {
                if (isOn)
                {
                    changed(index);
                }
            };
        }

        return row;
    }

    /// <summary>Places the node in its parent, counted from the upper left corner with y pointing down. Without a size it keeps its own.</summary>
    public static T FromTopLeft<T>(this T node, float x, float y, float width = 0, float height = -1)
        where T : UINode => node.Sized(width, height).AtAnchor(0, 1, x, -y);

    /// <summary>Places the node's middle at a point, counted from the parent's upper left corner with y pointing down.</summary>
    public static T CenteredAt<T>(this T node, float x, float y)
        where T : UINode => node.FromTopLeft(x - node.SizeDelta.X / 2, y - node.SizeDelta.Y / 2);

    /// <summary>Places the middle of the node's lower edge at a point, counted from the parent's upper left corner with y pointing down.</summary>
    public static T StandingAt<T>(this T node, float x, float y)
        where T : UINode => node.FromTopLeft(x - node.SizeDelta.X / 2, y - node.SizeDelta.Y);

    /// <summary>Places the node's middle at a point, counted from the parent's middle with y pointing down, for groups around a house or tree.</summary>
    public static T FromCenter<T>(this T node, float x, float y)
        where T : UINode => node.AtAnchor(0.5f, 0.5f, x, -y);

    /// <summary>Moves the node up and down without end, wherever it is placed before or after.</summary>
    public static T Bobbing<T>(this T node, float pixels = 9, float seconds = 1.7f)
        where T : UINode
    {
        float height = 0;
        node.Scope.Tween(
                0,
                pixels,
                seconds,
                now =>
                {
                    node.AnchoredPosition += new Vector2(0, now - height);
                    height = now;
                }
            )
            .SetEase(Eases.InOutSine)
            .SetLoops(-1, LoopType.Yoyo);
        return node;
    }

    /// <summary>Swings the node about its pivot, like something that hangs.</summary>
    public static T Swinging<T>(this T node, float degrees = 3, float seconds = 1.9f)
        where T : UINode
    {
        node.LocalEulerAngles = new Vector3(0, 0, -degrees);
        node.Scope.Tween(() => -degrees, z => node.LocalEulerAngles = new Vector3(0, 0, z), degrees, seconds)
            .SetEase(Eases.InOutSine)
            .SetLoops(-1, LoopType.Yoyo);
        return node;
    }

    public static T Rotated<T>(this T node, float degrees)
        where T : UINode
    {
        node.LocalEulerAngles = new Vector3(0, 0, degrees);
        return node;
    }
}
