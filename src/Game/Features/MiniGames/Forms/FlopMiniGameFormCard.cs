/*
 * Shows one card and animates its turns, while the form that opened it makes the decisions. A tap
 * goes through OnBtnFlop to the form, which calls Flop if the turn is allowed; when the face is
 * up, OnFlopComplete tells the form. The form answers with Error, which starts a countdown to
 * turning back, or with SetIsComplete, which makes the card vanish. Turning and fading act on the
 * inner m_CanvasGroup, so the form can scale the card itself.
 */
namespace Vantry.Game;

/// <param name="ConfigId">The item on the card's face.</param>
public readonly record struct FlopMiniGameFormCardParam(
    int X,
    int Y,
    int ConfigId,
    Action<FlopMiniGameFormCard> OnOpen,
    Action<FlopMiniGameFormCard> OnBtnFlop,
    Action<FlopMiniGameFormCard> OnFlopComplete
);

/// <summary>A card that turns over after a tap, and back again if it doesn't match.</summary>
public sealed class FlopMiniGameFormCard : UISubViewLogic
{
    private const float c_ErrorTime = 0.5f;

    private readonly UIEntityAnchoring m_UIEntityAnchoring = new();
    private readonly UINode m_CanvasGroup;
    private readonly UINode m_ImgError;
    private readonly Surface m_ImgCard;
    private FlopMiniGameFormCardParam m_Param;
    /// <summary>
    /// Seconds until the card turns back by itself. Zero or less means that no turn is waiting.
    /// </summary>
    private float m_AutoFlopCountDown;

    public FlopMiniGameFormCard()
    {
        this.Sized(124, 146);
        Add(
            new Surface(
                "Gone",
                static (canvas, rect, _) => canvas.DrawRoundRect(rect, 18, 18, Pen.Fill(SKColors.White.Fade(0.35f)))
            ).Stretched()
        );
        // The button's press animation ends all other motions of its node, so the card moves in a node of its own.
        var button = new Button("BtnFlop") { Sound = 0 }.OnClicked(OnBtnFlop);
        m_CanvasGroup = Add(button.Sized(124, 146).AtAnchor(0.5f, 0.5f)).Add(Ui.Box(124, 146).AtAnchor(0.5f, 0.5f));
        m_ImgCard = m_CanvasGroup.Add(
            new Surface("Playing", GameHouseSurfaces.Playing, 14) { Color = Theme.Calm }
                .Sized(124, 146)
                .AtAnchor(0.5f, 0.5f)
        );
        m_ImgCard.With(
            m_UIEntityAnchoring.Sized(96).AtAnchor(0.5f, 0.5f),
            GameHouseSurfaces.Wrong(46).As(out m_ImgError).AtAnchor(1, 0, 6, -6)
        );
    }

    public int X => m_Param.X;
    public int Y => m_Param.Y;
    public int ConfigId => m_Param.ConfigId;
    public bool IsFace { get; private set; }
    public bool IsFlipping { get; private set; }
    public bool IsComplete { get; private set; }
    public bool IsAutoFlopping { get; private set; }

    protected override void OnOpen(object? userData)
    {
        m_Param = (FlopMiniGameFormCardParam)userData!;
        // Resets all that an earlier game may have left behind: flags, countdown, faded card and
        // error mark. ShowSide needs the new IsFace.
        IsFace = IsFlipping = IsComplete = IsAutoFlopping = false;
        m_AutoFlopCountDown = 0;
        m_CanvasGroup.Alpha = 1;
        m_CanvasGroup.LocalScale = Vector3.One;
        m_ImgError.ActiveSelf = false;
        ShowSide();
        m_UIEntityAnchoring.Show(ConfigId);
        // The cards lie slightly askew.
        m_ImgCard.AnchoredPosition = new Vector2(Random.Shared.NextSingle() * 2 - 1, Random.Shared.NextSingle() * 2 - 1);
        // Between -2.5 and 2.5 degrees.
        m_ImgCard.Rotated(Random.Shared.NextSingle() * 5 - 2.5f);
        // Comes last, because the form reads X and Y from m_Param and starts the card's entrance.
        m_Param.OnOpen(this);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        Motions.EndAll(m_CanvasGroup);
        m_UIEntityAnchoring.Clear();
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (m_AutoFlopCountDown > 0)
        {
            m_AutoFlopCountDown -= elapseSeconds;
            // True only in the update in which the countdown runs out, so the card turns back
            // once.
            if (m_AutoFlopCountDown <= 0)
            {
                Flop();
            }
        }
    }

    public void Flop()
    {
        if (IsFlipping)
        {
            return;
        }

        IsFlipping = true;
        m_ImgError.ActiveSelf = false;
        UGuiForm.PlayUISound(SoundId.CardTurns);
        WhileOpen
            .Sequence()
            .Append(Turn(0, 90, 0.35f).SetEase(Eases.InCubic))
            .AppendCallback(() =>
            {
                IsFace = !IsFace;
                ShowSide();
            })
            .Append(Turn(90, 0, 0.3f).SetEase(Eases.OutQuart))
            .OnComplete(() =>
            {
                // The flags are cleared before the form is told, because its answer may be Error,
                // which sets IsAutoFlopping again. Clearing them afterwards would undo that.
                bool isAuto = IsAutoFlopping;
                IsFlipping = IsAutoFlopping = false;
                if (!isAuto && IsFace)
                {
                    m_Param.OnFlopComplete(this);
                }
            });
    }

    /// <summary>Shows that the card doesn't match.</summary>
    public void Error()
    {
        m_ImgError.ActiveSelf = true;
        SetAutoFlopCountDown(c_ErrorTime);
    }

    public void SetAutoFlopCountDown(float seconds)
    {
        m_AutoFlopCountDown = seconds;
        IsAutoFlopping = true;
    }

    /// <summary>Removes the card from the table after its partner was found.</summary>
    public void SetIsComplete(bool isComplete, bool isPlaySound)
    {
        // Set at once and not after the effects, since the form checks for the end of the game
        // right after this call.
        IsComplete = isComplete;
        PlayEffect(
            "FlopMiniGameEff",
            1,
            () =>
            {
                if (isPlaySound)
                {
                    UGuiForm.PlayUISound(SoundId.CardsPair);
                }

                // Only the card fades. The pale shape under it isn't in this node and stays to
                // mark the empty place.
                m_CanvasGroup.FadeTo(0, 0.5f);
                PlayEffect("FlopMiniGameEffDisappear", 0.5f, null);
            }
        );
    }

    private void OnBtnFlop()
    {
        // A card that is face up or still turning ignores taps, so it can't be matched with
        // itself.
        if (!IsFace && !IsFlipping)
        {
            m_Param.OnBtnFlop(this);
        }
    }

    private void ShowSide()
    {
        m_ImgCard.Variant = IsFace ? 1 : 0;
        m_UIEntityAnchoring.ActiveSelf = IsFace;
    }

    private Tween Turn(float from, float to, float seconds) =>
        WhileOpen.Tween(from, to, seconds, degrees => m_CanvasGroup.LocalScale = new Vector3(MathF.Cos(degrees * MathF.PI / 180), 1, 1));

    private void PlayEffect(string name, float seconds, Action? then) =>
        WhileOpen.OpenUIEffect(
            "Effect/MiniGame/" + name,
            new UIEffectItemParam
            {
                parent = this,
                LocPos = m_ImgCard.AnchoredPosition,
                RotationVec = m_ImgCard.LocalEulerAngles,
                TimeDestroy = seconds,
                DestroyEffect = _ => then?.Invoke(),
            }
        );
}
