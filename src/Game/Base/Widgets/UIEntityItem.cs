/*
 * Shows a config id's picture as a box anchored inside its parent, with an optional figure
 * animation, emoji bubble and click action. OnOpen takes a UIEntityItemParam, picks the clothes,
 * attaches to the parent, fits and animates, and then runs the caller's callback. Subclasses call
 * it first and add their own pieces afterwards. The special animation loop is driven by completion
 * callbacks that pass control between PlaySpecial and OnRested through shared name and count
 * fields. OnClose empties that name and restores the look, so a later opening doesn't inherit it.
 */
namespace Vantry.Game;

/// <summary>The picture for a configuration id, fitted into its parent.</summary>
public class UIEntityItem : UIEntityLogic
{
    private const int c_DefaultInterval = 2;
    private const float c_TranslucentGray = 0.95f;

    private readonly UINode m_Picture;
    /// <summary>
    /// The open speech bubble's serial id, or 0 when there is none. The bubble's own close callback
    /// sets it back to 0.
    /// </summary>
    private int m_ElfEmojiSerialId;
    private int m_SpecialLoopAnimInterval;
    /// <summary>
    /// Counts down the completions of Idle until the special animation plays again. It is refilled
    /// from the interval after each special run.
    /// </summary>
    private int m_SpecialLoopAnimCount;
    private string m_SpecialLoopAnimName = "";

    public UIEntityItem(UINode picture)
    {
        Name = "UIEntityItem";
        m_Picture = Add(picture);
        m_Picture.Stretch();
    }

    public int ConfigId { get; private set; }
    public ConfigIdType ConfigIdType { get; private set; }

    /// <summary>The scale of the picture, compared with those of other items.</summary>
    public float EntityUIScale { get; private set; } = 1;

    /// <summary>The figure, if the picture is an elf or a player; otherwise null.</summary>
    public Figure? Figure => (m_Picture as FigureView)?.Figure;

    /// <summary>
    /// Kept after OnOpen because a click needs its action and Num later, and subclasses read it for
    /// their own fields.
    /// </summary>
    protected UIEntityItemParam Param { get; private set; } = new();

    protected internal override void OnOpen(object? userData)
    {
        var param = (UIEntityItemParam)userData!;
        Param = param;
        ConfigId = param.configID;
        ConfigIdType = GameEntry.ConfigTable.Tables.GetConfigIdType(ConfigId);
        LoadCloth();
        // Must come before OpenElfEmoji, which reads the parent's size through Parent.
        AttachToParent(param.parent!);
        // A scale given by the caller wins over the table's. It is stored before the emoji opens,
        // because the bubble's size depends on it.
        EntityUIScale = param.ScaleFactor ?? UIScaleOf(ConfigId);
        Fit(EntityUIScale, default);
        LocalEulerAngles = param.RotationVec;
        if (param.Button_ClickUIEntity is { } button)
        {
            button.Clicked += ClickEntity;
            // The button belongs to the caller and may outlive this opening, so the handler is
            // taken off when the opening ends. Otherwise a reopened item would react twice to one
            // click.
            WhileOpen.OnEnd(() => button.Clicked -= ClickEntity);
        }

        Animate(param);
        if (param.IsLerp)
        {
            // Starts from nothing. With the default values it grows to 1 in 0.4 s, shrinks to 0.8
            // in 0.1 s and returns to 1 in 0.1 s. This uses the local scale, so the anchors set by
            // Fit stay as they are.
            LocalScale = Vector3.Zero;
            WhileOpen
                .Sequence()
                .Append(this.ScaleTo(param.maxScale, param.initialScaleTime).SetEase(Eases.Linear))
                .Append(this.ScaleTo(param.midScale, param.shrinkTime).SetEase(Eases.Linear))
                .Append(this.ScaleTo(param.maxScale, param.regrowTime).SetEase(Eases.Linear));
        }

        OpenElfEmoji(param.EmojiName);
        // Runs last here, so the callback finds the item attached, fitted and animated. What a
        // subclass adds after base.OnOpen isn't there yet.
        param.OnOpen?.Invoke(this);
    }

    protected internal override void OnClose(bool isShutdown, object? userData)
    {
        GameEntry.UISubView.TryCloseUISubView(m_ElfEmojiSerialId);
        m_ElfEmojiSerialId = 0;
        // An empty name tells callbacks still waiting on a track not to continue the loop.
        m_SpecialLoopAnimName = "";
        SetGray(0);
        SetAlpha(1);
        ChangeScale(1);
    }

    public void ChangeAnima(string name) => Figure?.SetAnimation(name, loops: true);

    /// <summary>Sets the speed of the animation.</summary>
    public void ChangeScale(float speed)
    {
        if (Figure is { } figure)
        {
            figure.TimeScale = speed;
        }
    }

    public void StopAnima()
    {
        // Idle is set first, so the figure freezes in that pose. ChangeAnima doesn't raise the
        // speed again; ChangeScale does.
        Figure?.SetAnimation(ElfBody.Idle, loops: true, 0);
        ChangeScale(0);
    }

    /// <summary>Plays an animation again and again, with pauses.</summary>
    /// <param name="interval">How often the usual animation plays in between; 0 for the default.</param>
    public void SpecialAnimLoopPlayBack(string animName, int interval)
    {
        m_SpecialLoopAnimName = animName;
        m_SpecialLoopAnimInterval = interval == 0 ? c_DefaultInterval : interval;
        PlaySpecial();
    }

    /// <summary>Plays the animation for a happy elf once.</summary>
    public void SetElfAnimCuteToIdle()
    {
        Figure?.SetAnimation(ElfBody.Cute, loops: false);
        // Queued behind Cute, which doesn't loop, so the figure goes on moving afterwards.
        Figure?.AddAnimation(ElfBody.Idle, loops: true);
    }

    public void SetGray(float gray)
    {
        // An image is either gray or not, while a figure takes the amount: 0.95 turns an image
        // gray and desaturates a figure by 0.95.
        if (m_Picture is Image image)
        {
            image.IsGray = gray > 0;
        }

        if (Figure is { } figure)
        {
            figure.Desaturation = gray;
        }
    }

    public void SetAlpha(float alpha) => Alpha = alpha;

    public void SetAlphaTranslucent(bool isTranslucent) => SetGray(isTranslucent ? c_TranslucentGray : 0);

    /// <summary>Shows an emoji in a speech bubble over the figure.</summary>
    public void OpenElfEmoji(string emojiName)
    {
        if (emojiName != "")
        {
            var place = (UINode)Parent!;
            // Position and size follow the parent. In a parent of 300 by 200 with scale 1, the
            // offset is about 133 upwards and the bubble's scale is 200 / 500 = 0.4.
            m_ElfEmojiSerialId = GameEntry.UISubView.OpenUISubView(
                UISubViewId.CommonUIElfEmoji,
                new CommonUIElfEmojiParam(
                    emojiName,
                    place,
                    new Vector2(0, place.Height * 2 / 3),
                    EntityUIScale * MathF.Min(place.Width, place.Height) / 500
                )
                {
                    OnClose = _ => m_ElfEmojiSerialId = 0,
                }
            );
        }
    }

    /// <summary>Enlarges a figure so that one of its bones is in the middle, for instance its head.</summary>
    public void CenterAtBone(string boneName, float factor)
    {
        if (m_Picture is FigureView { Figure.Data: var data, FigureHeight: var height })
        {
            var bone = data.PlaceOf(boneName);
            // Shifts the box so that the bone lands at 0.5. With height 100, a bone at (0, -80)
            // and a total scale of 2, the shift is -0.3 and the box spans -1.1 to 0.9 vertically;
            // the bone lies at -1.1 + 0.8 * 2 = 0.5. EntityUIScale itself stays unchanged, so
            // repeated calls don't add up.
            Fit(EntityUIScale * factor, new Vector2(-bone.X / height, 0.5f + bone.Y / height));
        }
    }

    /// <summary>Calls the caller's action, or opens the description of the item.</summary>
    public void ClickEntity()
    {
        // The caller's action replaces the description. Without one, a click on the item with
        // CopyJarID does nothing.
        if (Param.OnClickEntityFunc is { } onClick)
        {
            onClick(this);
        }
        else if (ConfigId != GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyJarID)
        {
            int mode = ItemAccessManager.Instance.GetMode(ConfigId, 0, needChackChest: false);
            GameEntry.UI.OpenUIForm(UIFormId.ItemAccessForm, new ItemAccessFormParam(ConfigId, mode, RewardNum: Param.Num));
        }
    }

    /// <summary>
    /// A missing row, or a scale of zero or less, counts as 1, so the picture can't vanish or flip.
    /// </summary>
    private static float UIScaleOf(int configId) =>
        GameEntry.ConfigTable.Tables.GetThing(configId) is { UIScale: > 0 and var scale } ? scale : 1;

    // Anchors keep the size right if the layout of the parent changes later. The shift is relative to the size.
    private void Fit(float scale, Vector2 shift)
    {
        var middle = new Vector2(0.5f) + shift * scale;
        AnchorMin = middle - new Vector2(scale / 2);
        AnchorMax = middle + new Vector2(scale / 2);
        // With both offsets at zero, the anchors alone decide the box. Scale 0.8 without a shift
        // gives anchors from 0.1 to 0.9.
        SizeDelta = AnchoredPosition = Vector2.Zero;
    }

    // All pieces of clothes use the same node with another picture. A suit is shown on a figure.
    private void LoadCloth()
    {
        if (
            ConfigIdType == ConfigIdType.ClothItemId
            && GameEntry.ConfigTable.Tables.DTClothItem.GetOrDefault(ConfigId) is { } cloth
            && m_Picture is Image image
        )
        {
            image.Sprite = Sprites.Get("ClothItem/" + cloth.Icon);
        }
        else if (ConfigIdType is ConfigIdType.ClothSuitId or ConfigIdType.RoleId && Figure is { } figure)
        {
            figure.Skin = AvatarBody.SkinOf(AvatarBody.PartsOf(ConfigId));
        }
    }

    private void Animate(UIEntityItemParam param)
    {
        if (Figure is not { } figure)
        {
            return;
        }

        // A name that the figure doesn't have, such as the default empty one, falls back to Idle.
        string name = figure.HasAnimation(param.AnimStateName) ? param.AnimStateName : ElfBody.Idle;
        // IsNotPlayAnim wins over the special loop: the figure then holds the chosen animation at
        // speed 0.
        if (param.IsPlaySpecialLoopAnim && !param.IsNotPlayAnim)
        {
            SpecialAnimLoopPlayBack(name, param.SpecialLoopAnimInterval);
            return;
        }

        figure.SetAnimation(name, loops: true, 0);
        ChangeScale(param.IsNotPlayAnim ? 0 : 1);
    }

    private void PlaySpecial()
    {
        string name = m_SpecialLoopAnimName;
        if (Figure?.SetAnimation(name, loops: false) is { } special)
        {
            special.Complete += _ =>
            {
                // Compares with the name captured at the start, so a closed item or a loop with
                // another name isn't continued from here.
                if (m_SpecialLoopAnimName == name && Figure.SetAnimation(ElfBody.Idle, loops: true) is { } rest)
                {
                    m_SpecialLoopAnimCount = m_SpecialLoopAnimInterval;
                    rest.Complete += OnRested;
                }
            };
        }
    }

    private void OnRested(TrackEntry rest)
    {
        // The current track is checked so that an animation set from elsewhere ends the loop. The
        // count is tested before it is lowered: with 2 it reads 2, 1, 0, and the special animation
        // restarts at the third completion.
        if (m_SpecialLoopAnimName != "" && Figure?.Current == rest && m_SpecialLoopAnimCount-- == 0)
        {
            PlaySpecial();
        }
    }
}
