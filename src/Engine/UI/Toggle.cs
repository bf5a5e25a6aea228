using System.Numerics;

namespace Vantry.Engine;

/// <summary>The base class of everything that can be switched on and off.</summary>
public abstract class Toggle : Button
{
    private bool m_IsOn;

    protected Toggle(string name)
        : base(name) { }

    /// <summary>Raised when the player or the program has switched it.</summary>
    public event Action<bool>? Changed;

    /// <summary>The group of the toggle, in which at most one is on. Clicking that one leaves it on.</summary>
    public ToggleGroup? Group
    {
        get;
        set
        {
            field?.Toggles.Remove(this);
            field = value;
            value?.Toggles.Add(this);
        }
    }

    public bool IsOn
    {
        get => m_IsOn;
        set
        {
            if (m_IsOn == value)
            {
                return;
            }

            Switch(value, raisesEvents: true);
            Changed?.Invoke(value);
        }
    }

    /// <summary>The words on the toggle or beside it.</summary>
    public virtual string Label { get; set; } = "";

    protected internal override bool HandlesClick => true;

    /// <summary>Switches the toggle, and the others of its group, without raising an event.</summary>
    public void SetSilently(bool isOn) => Switch(isOn, raisesEvents: false);

    protected virtual void OnSwitched() { }

    protected internal override void OnClick(PointerEvent e)
    {
        base.OnClick(e);
        if (IsEnabled && !(IsOn && Group != null))
        {
            IsOn = !IsOn;
        }
    }

    private void Switch(bool isOn, bool raisesEvents)
    {
        m_IsOn = isOn;
        if (isOn)
        {
            Group?.SwitchOthersOff(this, raisesEvents);
        }

        OnSwitched();
    }
}

public sealed class ToggleGroup
{
    internal readonly List<Toggle> Toggles = [];

    internal void SwitchOthersOff(Toggle on, bool raisesEvents)
    {
        foreach (var toggle in Toggles)
        {
            if (toggle == on || !toggle.IsOn)
            {
                continue;
            }

            if (raisesEvents)
            {
                toggle.IsOn = false;
            }
            else
            {
                toggle.SetSilently(false);
            }
        }
    }
}

/// <summary>The sliding switch of the settings.</summary>
public sealed class Switch : Toggle
{
    private float m_KnobPlace;

    public Switch()
        : base("Switch") => Preferred = SizeDelta = new Vector2(92, 44);

    /// <summary>The words beside the knob when the switch is on and off.</summary>
    public static (string On, string Off) Words { get; set; } = ("", "");

    protected override void ShowPressed(bool isPressed) => ShowPressLight(isPressed);

    protected override void OnSwitched()
    {
        Motions.EndAll(this);
        if (Active)
        {
            Scope.Tween(() => m_KnobPlace, to => m_KnobPlace = to, IsOn ? 1 : 0, 0.15f).SetTarget(this).RunInRealTime();
        }
        else
        {
            m_KnobPlace = IsOn ? 1 : 0;
        }
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        m_KnobPlace = IsOn ? 1 : 0;
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        string word = IsOn ? Words.On : Words.Off;
        PaintCache.Draw(
            canvas,
            rect,
            new PaintCache.Key(word, rect.Width, rect.Height, IsOn ? Theme.Go : Theme.Off, IsOn ? 1 : 0),
            4,
            Paint,
            alpha
        );
        float x = rect.Left + 23 + (rect.Width - 46) * m_KnobPlace;
        PaintCache.Draw(canvas, SKRect.Create(x - 20, rect.MidY - 20, 40, 40), new PaintCache.Key("Knob", 40, 40), 4, Surfaces.Knob, alpha);
    }

    private static void Paint(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.DrawPlate(rect, rect.Height / 2, key.Color.Darken(0.12f), key.Color, key.Color.Darken(0.45f));
        using var word = new TextLayout();
        word.Set(key.Kind, new TextStyle(20, SKColors.White) { Align = 0.5f }, 44);
        word.Draw(canvas, key.Variant == 1 ? 6 : rect.Width - 50, 0, 44, rect.Height - 2);
    }
}

/// <summary>A box to tick, with or without words beside it.</summary>
public sealed class Check : Toggle
{
    private const float c_BoxSize = 36;
    private const float c_LabelStart = 44;
    private readonly Text m_Label;

    public Check(string text = "")
        : base("Check")
    {
        m_Label = Add(new Text { Style = new TextStyle(Theme.NoteSize, Theme.InkSoft) });
        Label = text;
    }

    public override string Label
    {
        get => m_Label.Value;
        set
        {
            m_Label.Value = value;
            float width = value == "" ? 0 : m_Label.PreferredSize.X + 2;
            m_Label.PlaceInParent(c_LabelStart, 0, width, c_BoxSize);
            Preferred = SizeDelta = new Vector2(value == "" ? c_BoxSize : c_LabelStart + width, c_BoxSize);
        }
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        PaintCache.Draw(
            canvas,
            SKRect.Create(rect.Left, rect.MidY - 18, 36, 36),
            new PaintCache.Key("Check", 36, 36, default, IsOn ? 1 : 0),
            4,
            Surfaces.Check,
            alpha
        );
    }
}

/// <summary>One tab of a row. All tabs of a row need the same group.</summary>
public sealed class Tab : Toggle
{
    private readonly Text m_Text;

    public Tab(string text)
        : base("Tab")
    {
        Preferred = SizeDelta = new Vector2(120, 58);
        m_Text = Add(new Text(text));
        m_Text.Stretch(8, 2, 8, 0);
        OnSwitched();
    }

    public override string Label
    {
        get => m_Text.Value;
        set => m_Text.Value = value;
    }

    /// <summary>The width at which the tab's name has its full size.</summary>
    public float PreferredWidth => m_Text.PreferredSize.X + 16;

    protected override void ShowPressed(bool isPressed) => ShowPressLight(isPressed);

    protected override void OnSwitched() =>
        m_Text.Style = IsOn
            ? new TextStyle(Theme.BodySize, SKColors.White) { Outline = Theme.Buy.Darken(0.6f), Align = 0.5f }
            : new TextStyle(24, Theme.Ink) { Align = 0.5f };

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        // The chosen tab stands a little higher than the others.
        rect = IsOn ? new SKRect(rect.Left, rect.Top - 6, rect.Right, rect.Bottom + 2) : rect;
        PaintCache.Draw(canvas, rect, new PaintCache.Key("Tab", rect.Width, rect.Height, default, IsOn ? 1 : 0), 3, Surfaces.Tab, alpha);
    }
}
