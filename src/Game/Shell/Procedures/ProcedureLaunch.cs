/*
 * Prepares build info, language, resource variant, sound, texts and pictures, then shows the
 * entrance form and moves on to the splash at the first update. The variant is derived from the
 * language, so the language has to be set first. Numbered traces between the steps show in the log
 * how far a start came and how long it took.
 */
namespace Vantry.Game;

/// <summary>The first phase, which applies this device's settings and shows the first screen.</summary>
public sealed class ProcedureLaunch : ProcedureBase
{
    public override bool UseNativeDialog => true;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        Trace("00");
        GameEntry.BuiltinData.InitBuildInfo();
        Trace("01");
        InitLanguageSettings();
        Trace("02");
        InitCurrentVariant();
        Trace("03");
        SettingManager.InitSoundSettings();
        Trace("04");
        BuiltinDataComponent.InitDefaultDictionary();
        Trace("05");
        // After the texts, because the first screen needs them.
        BuiltinDataComponent.InitDefaultPictures();
        EntranceForm.ActiveSelf = true;
    }

    protected override void OnUpdate(Fsm<ProcedureComponent> procedureOwner, float elapseSeconds, float realElapseSeconds)
    {
        Log.Info("运行一帧即切换到 Splash 展示流程");
        ChangeProcedure<ProcedureSplash>();
    }

    /// <summary>
    /// Step and time run together in the log: step "03" at 1.234 seconds ends in "031.234".
    /// </summary>
    private static void Trace(string step) => Log.Info($"---------------------{step}{Time}");

    private static void InitLanguageSettings()
    {
        var localization = GameEntry.Localization;
        if (GameEntry.Resource.EditorResourceMode && localization.EditorLanguage != Language.Unspecified)
        {
            localization.Language = localization.EditorLanguage;
            return;
        }

        // A saved choice wins over the system's language. A system language among the four is used
        // but not saved, so a later change of the system is followed; any other becomes English
        // and is saved.
        var language = SettingManager.LanguageSetting ?? LocalizationComponent.SystemLanguage;
        if (language is not (Language.English or Language.ChineseSimplified or Language.ChineseTraditional or Language.Korean))
        {
            language = Language.English;
            SettingManager.LanguageSetting = language;
        }

        localization.Language = language;
        Log.Info($"Init language settings complete, current language is '{language}'.");
    }

    private static void InitCurrentVariant()
    {
        if (GameEntry.Resource.EditorResourceMode)
        {
            return;
        }

        // Outside the editor mode the language is one of the four by now, so the default branch
        // stands for Simplified Chinese.
        GameEntry.Resource.CurrentVariant = GameEntry.Localization.Language switch
        {
            Language.ChineseTraditional => "zh-tw",
            Language.English => "en-us",
            Language.Korean => "ko-kr",
            _ => "zh-cn",
        };
        Log.Info("Init current variant complete.");
    }
}
